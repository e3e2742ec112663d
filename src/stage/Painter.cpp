#include "stage/Painter.h"

#include "stage/Image.h"
#include "stage/Node.h"

#include <cmath>

Painter::Painter(Canvas& canvas)
    : canvas(canvas) {}

void Painter::draw(const Node& node, const Matrix& view) {
    place = view;
    alpha = brightness = 1;
    visit(node);
    flush();
}

void Painter::visit(const Node& node) {
    if (!node.visible || node.alpha <= 0) return;
    const Matrix outerPlace = place;
    const double outerAlpha = alpha, outerBrightness = brightness;
    place = place * node.toParent();
    alpha *= node.alpha;
    brightness *= node.brightness;

    node.paint(*this);
    for (const NodeRef& child : node.children()) visit(*child);

    place = outerPlace;
    alpha = outerAlpha;
    brightness = outerBrightness;
}

void Painter::show(const Image& image) {
    const Texture& next = image.texture(canvas);
    if (texture != &next) {
        flush();
        texture = &next;
    }
    const auto light = static_cast<std::uint8_t>(std::lround(255 * brightness));
    const Colour colour{light, light, light, static_cast<std::uint8_t>(std::lround(255 * alpha))};
    const Rect& area = image.place();
    const int first = static_cast<int>(corners.size());
    for (const auto& [u, v] : {std::pair{0.f, 0.f}, {1.f, 0.f}, {1.f, 1.f}, {0.f, 1.f}}) {
        const Point at = place * Point{area.x + u * area.width, area.y + v * area.height};
        corners.push_back({static_cast<float>(at.x), static_cast<float>(at.y), colour, u, v});
    }
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
}

void Painter::flush() {
    if (!indices.empty()) canvas.triangles(texture, corners, indices);
    corners.clear();
    indices.clear();
}
