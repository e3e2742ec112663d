#include "display/InnerGlow.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr Colour yellow{0xff, 0xd7, 0x5e}; // which also shines around a chosen button
constexpr double blur = 90;                // how far the light reaches from the edges
constexpr double strength = 3;
constexpr double unitsPerPixel = 4; // light has no sharp edges

// How much of the light from outside the stretch from 0 to `length` is kept from a place in it.
double shade(double place, double length) {
    const double softness = blur / 2;
    return (std::erf(place / softness) + std::erf((length - place) / softness)) / 2;
}

} // namespace

std::shared_ptr<const Image> createSlideSelectableSelectedGlow(double width, double height) {
    const int columns = std::max(1, int(std::ceil(width / unitsPerPixel)));
    const int rows = std::max(1, int(std::ceil(height / unitsPerPixel)));
    std::vector<std::uint8_t> pixels;
    for (int row = 0; row < rows; ++row) {
        const double vertical = shade((row + 0.5) * height / rows, height);
        for (int column = 0; column < columns; ++column) {
            const double dark = vertical * shade((column + 0.5) * width / columns, width);
            const double light = std::clamp(strength * (1 - dark), 0., 1.);
            pixels.insert(pixels.end(), {yellow.red, yellow.green, yellow.blue,
                                         std::uint8_t(std::lround(255 * light))});
        }
    }
    return std::make_shared<Image>(columns, rows, Bytes(std::move(pixels)),
                                   Rect{0, 0, width, height});
}
