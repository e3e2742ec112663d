/*
 * Chance decides where the bands go, and drawing fills them. A tick only picks places, pulls and
 * colours; the next paint while the bands are added copies the source into one strip, puts each
 * band together from it in a texture of its own, and shows those. Later paints show the same
 * textures until another tick. Adding the bands drops those already torn, so a tick has to follow
 * before there is anything to see.
 */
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

// The rim is worked out by reach(), which reads the member scaleFactor, so that has to be declared
// before it. Without a rectangle the source must not be null.
PlayheadRewindEffect::PlayheadRewindEffect(const NodeRef& source, double scaleFactor,
                                           std::optional<Rect> sourceRectangle, double bandHeight,
                                           double bandDistance, std::uint32_t seed)
    : source(source)
    , band_d(whole(bandDistance * scaleFactor))
    , scaleFactor(scaleFactor)
    , random(seed)
    , rim(2 * reach(12)) {
    scaleX = scaleY = 1 / scaleFactor;
    takesPointer = false;
    setSourceRectangle(sourceRectangle ? *sourceRectangle
                                       : source->toParent().around(source->bounds()));
    setBandHeight(bandHeight);
}

void PlayheadRewindEffect::setSourceRectangle(Rect sourceRectangle) {
    covered = sourceRectangle;
    const auto onGrid = [this](double units) { return std::floor(units * scaleFactor); };
    area = {onGrid(covered.x), onGrid(covered.y), onGrid(covered.width), onGrid(covered.height)};
    startAfresh();
}

void PlayheadRewindEffect::setBandHeight(double bandHeight) {
    heightOfBand = bandHeight;
    band_h = whole(bandHeight * scaleFactor);
    band_h_2 = band_h / 2;
    band_h_4 = band_h / 4;
    startAfresh();
}

// Nothing that was made for bands of another size is of use any more.
void PlayheadRewindEffect::startAfresh() {
    hideBands();
    // Without a strip, makeTextures() makes all three textures anew at the next drawing that needs
    // them.
    strip = nullptr;
    rims->removeAll();
    const double thick = rim, wide = area.width + 2 * rim, high = band_h + 2 * rim;
    for (const Rect& side : {Rect{0, 0, wide, thick}, Rect{0, high - thick, wide, thick},
                             Rect{0, 0, thick, high}, Rect{wide - thick, 0, thick, high}})
        rims->add(std::make_shared<Picture>(Image::plain(white, side)));
}

void PlayheadRewindEffect::prepare() {
    prepared = true;
}

void PlayheadRewindEffect::addBands() {
    hideBands();
    added = true;
}

void PlayheadRewindEffect::tick() {
    hideBands();
    int gap = band_h_4;
    for (int below = 0; bands.size() < torn.size() && below < area.height;) {
        // The half height counts twice, in `below` and in the next gap, which keeps the bands
        // apart. With a height of 64 and a distance of 256, the first top is 16 to 271, and the
        // second lies 64 to 319 below it.
        const int top = below + gap + chance(band_d);
        bands.push_back(tear(top));
        gap = band_h_2;
        below = top + gap;
    }
}

void PlayheadRewindEffect::hideBands() {
    bands.clear();
    captured = 0;
}

void PlayheadRewindEffect::clear() {
    added = false;
}

PlayheadRewindEffect::Band PlayheadRewindEffect::tear(int top) {
    Band band;
    band.top = top;
    // At a scale of 1, reach(6) is 7, so the band lands 4 points to the left up to 2 to the right.
    band.x = whole(area.x) + chance(reach(6)) - 1 - reach(6) / 2;
    band.y = whole(area.y) + top + chance(reach(8));
    band.height = band_h;
    if (chance(2)) {
        band.planes = {{white, pull(3), chance(reach(3))}};
    } else {
        // For a height of 64 this gives 16 to 64: whatever exceeds the texture is cut off.
        band.height = std::min(band_h, band_h_4 + chance(band_h));
        for (const Colour& colour : colours)
            band.planes.push_back({colour, pull(12), -chance(reach(8))});
    }
    return band;
}

int PlayheadRewindEffect::chance(int choices) {
    // From 0 to one less than `choices`; a distance of 0 gives 0.
    return whole(std::uniform_real_distribution()(random) * choices);
}

int PlayheadRewindEffect::reach(double units) const {
    return 1 + whole(units * scaleFactor);
}

int PlayheadRewindEffect::pull(double units) {
    // At most one and a half times the reach, while the rim is twice the reach of 12. At a scale
    // of 1 that is 19 against 26, so no pull leaves the strip.
    const int by = chance(reach(units)) + 1 + reach(units) / 2;
    return modeFF ? -by : by;
}

void PlayheadRewindEffect::makeTextures(Canvas& canvas) const {
    if (strip && strip->belongsTo(canvas)) return;
    strip = canvas.target(whole(area.width) + 2 * rim, band_h + 2 * rim);
    for (auto& band : torn) band = canvas.target(whole(area.width), band_h);
    // New textures are empty, so bands already captured have to be drawn again.
    captured = 0;
}

// The picture's own grid is finer: putting a band's colours together here is less work than there.
void PlayheadRewindEffect::capture(std::size_t band, Canvas& canvas) const {
    canvas.drawOn(strip.get());
    canvas.clear({0, 0, 0});
    const double top = area.y + bands[band].top;
    if (const NodeRef picture = source.lock())
        Painter(canvas).draw(*picture,
                             Matrix::placing(rim - area.x, rim - top, scaleFactor, scaleFactor, 0));
    // Drawn after the picture, to cover what reaches into the rim: a pulled band shows white
    // there.
    Painter(canvas).draw(*rims, {});

    canvas.drawOn(torn[band].get());
    const double wide = area.width, high = bands[band].height;
    Blend blend = Blend::Replace;
    for (const Plane& plane : bands[band].planes) {
        // Reading further left moves the plane to the right, hence the minus.
        const Rect part{double(rim - plane.x) / strip->width(),
                        double(rim - plane.y) / strip->height(), wide / strip->width(),
                        high / strip->height()};
        Painter(canvas).show(*strip, part, {0, 0, wide, high}, plane.light, blend);
        // The first plane wipes out the last band's picture; red, green and blue then add up to
        // the full colours where they meet.
        blend = Blend::Add;
    }
    canvas.drawOn(nullptr);
}

void PlayheadRewindEffect::paint(Painter& painter) const {
    if (prepared || !bands.empty()) makeTextures(painter.canvas);
    if (!added) return;
    for (; captured < bands.size(); ++captured) capture(captured, painter.canvas);
    for (std::size_t i = 0; i < bands.size(); ++i) {
        const Band& band = bands[i];
        painter.show(*torn[i], {0, 0, 1, double(band.height) / band_h},
                     {double(band.x), double(band.y), area.width, double(band.height)}, {},
                     Blend::Replace);
    }
}
