/*
 * Turns a tree of nodes into triangles for the canvas. `draw` sets the starting matrix and light,
 * `visit` goes down the tree, and a node's `paint` can come back through `show`, which adds four
 * corners for each rectangle. The corners pile up until the texture or blend changes or the
 * drawing ends; then `flush` hands them over in one go.
 */
#include "stage/Painter.h"

#include "stage/Image.h"
#include "stage/Node.h"

#include <algorithm>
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
    // Leaves out the children as well, since the walk stops here.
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
    show(image.texture(canvas), {0, 0, 1, 1}, image.place());
}

void Painter::show(const Texture& texture, const Rect& part, const Rect& area, Colour light,
                   Blend blend) {
    // The corners gathered so far belong to the old texture and blend, so they must go out before
    // either changes.
    if (this->texture != &texture || this->blend != blend) {
        flush();
        this->texture = &texture;
        this->blend = blend;
    }
    const auto dimmed = [](std::uint8_t value, double by) {
        return std::uint8_t(std::lround(value * by));
    };
    const Colour colour{dimmed(light.red, brightness), dimmed(light.green, brightness),
                        dimmed(light.blue, brightness), dimmed(light.alpha, std::min(alpha, 1.))};
    const int first = corners.size();
    for (const auto& [u, v] : {std::pair{0.f, 0.f}, {1.f, 0.f}, {1.f, 1.f}, {0.f, 1.f}}) {
        const Point at = place * Point{area.x + u * area.width, area.y + v * area.height};
        corners.push_back({float(at.x), float(at.y), colour, float(part.x + u * part.width),
                           float(part.y + v * part.height)});
    }
    // Two triangles share the diagonal from corner 0 to corner 2; with 8 corners already waiting,
    // they get 8, 9, 10 and 8, 10, 11.
    for (const int corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
}

void Painter::flush() {
    if (!indices.empty()) canvas.triangles(texture, corners, indices, blend);
    corners.clear();
    indices.clear();
}
