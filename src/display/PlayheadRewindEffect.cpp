#include "display/PlayheadRewindEffect.h"

#include "stage/Painter.h"
#include "stage/Picture.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Colour white{255, 255, 255};
constexpr Colour colours[] = {{255, 0, 0}, {0, 255, 0}, {0, 0, 255}};

int whole(double value) {
    return static_cast<int>(value);
}

} // namespace

PlayheadRewindEffect::PlayheadRewindEffect(const NodeRef& source, const Settings& settings,
                                           std::mt19937& random)
    : source(source)
    , scale(settings.scaleFactor)
    , area{std::floor(settings.sourceRectangle.x * scale),
           std::floor(settings.sourceRectangle.y * scale),
           std::floor(settings.sourceRectangle.width * scale),
           std::floor(settings.sourceRectangle.height * scale)}
    , bandHeight(whole(settings.bandHeight * scale))
    , bandDistance(whole(settings.bandDistance * scale))
    , random(random)
    , rim(2 * reach(12))
    , rims(std::make_shared<Node>()) {
    scaleX = scaleY = 1 / scale;
    takesPointer = false;

    const double width = area.width + 2 * rim, height = bandHeight + 2 * rim;
    for (const Rect& side :
         {Rect{0, 0, width, double(rim)}, Rect{0, height - rim, width, double(rim)},
          Rect{0, 0, double(rim), height}, Rect{width - rim, 0, double(rim), height}})
        rims->add(std::make_shared<Picture>(Image::plain(white, side)));
}

void PlayheadRewindEffect::tick() {
    clear();
    int gap = bandHeight / 4;
    for (int below = 0; bands.size() < torn.size() && below < area.height;) {
        const int top = below + gap + chance(bandDistance);
        bands.push_back(tear(top));
        gap = bandHeight / 2;
        below = top + gap;
    }
}

void PlayheadRewindEffect::clear() {
    bands.clear();
    captured = 0;
}

PlayheadRewindEffect::Band PlayheadRewindEffect::tear(int top) {
    Band band;
    band.top = top;
    band.x = whole(area.x) + chance(reach(6)) - 1 - reach(6) / 2;
    band.y = whole(area.y) + top + chance(reach(8));
    band.height = bandHeight;
    if (chance(2)) {
        band.planes = {{white, pull(3), chance(reach(3))}};
    } else {
        band.height = std::min(bandHeight, bandHeight / 4 + chance(bandHeight));
        for (const Colour& colour : colours)
            band.planes.push_back({colour, pull(12), -chance(reach(8))});
    }
    return band;
}

int PlayheadRewindEffect::chance(int choices) {
    return whole(std::uniform_real_distribution()(random) * choices);
}

int PlayheadRewindEffect::reach(double units) const {
    return 1 + whole(units * scale);
}

int PlayheadRewindEffect::pull(double units) {
    const int by = chance(reach(units)) + 1 + reach(units) / 2;
    return backwards ? -by : by;
}

// The picture's own grid is finer: putting a band's colours together here is less work than there.
void PlayheadRewindEffect::capture(std::size_t band, Canvas& canvas) const {
    const double width = area.width, height = bands[band].height;
    const auto drawOn = [&](std::unique_ptr<Texture>& tape, int rim) {
        if (!tape || !tape->belongsTo(canvas))
            tape = canvas.target(whole(width) + 2 * rim, bandHeight + 2 * rim);
        canvas.drawOn(tape.get());
    };
    drawOn(strip, rim);
    canvas.clear({0, 0, 0});
    const double top = area.y + bands[band].top;
    if (const NodeRef picture = source.lock())
        Painter(canvas).draw(*picture, Matrix::placing(rim - area.x, rim - top, scale, scale, 0));
    Painter(canvas).draw(*rims, {});

    drawOn(torn[band], 0);
    Blend blend = Blend::Replace;
    for (const Plane& plane : bands[band].planes) {
        const Rect part{double(rim - plane.x) / strip->width(),
                        double(rim - plane.y) / strip->height(), width / strip->width(),
                        height / strip->height()};
        Painter(canvas).show(*strip, part, {0, 0, width, height}, plane.light, blend);
        blend = Blend::Add;
    }
    canvas.drawOn(nullptr);
}

void PlayheadRewindEffect::paint(Painter& painter) const {
    for (; captured < bands.size(); ++captured) capture(captured, painter.canvas);
    for (std::size_t i = 0; i < bands.size(); ++i) {
        const Band& band = bands[i];
        painter.show(*torn[i], {0, 0, 1, double(band.height) / bandHeight},
                     {double(band.x), double(band.y), area.width, double(band.height)}, {},
                     Blend::Replace);
    }
}
