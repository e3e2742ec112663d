/*
 * Computes a glow as a coarse picture of one colour in which only the alpha varies, and lets its
 * place stretch it over the full rectangle. Each pixel takes the shade across times the shade
 * down, which makes the corners brightest.
 */
#include "stage/Glow.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double unitsPerPixel = 4; // light has no sharp edges

// How much of the light from outside the stretch from 0 to `length` is kept from a place in it.
double shade(double place, double length, double blur) {
    // Far from the other end this gives 0.5 on the edge itself. With a blur of 8, it is about
    // 0.998 at 8 units inside.
    const double softness = blur / 2;
    return (std::erf(place / softness) + std::erf((length - place) / softness)) / 2;
}

} // namespace

std::shared_ptr<const Image> innerGlow(double width, double height, Colour colour, double blur,
                                       double strength) {
    // A width of 10 gives 3 columns, sampled at their middles, 10 / 3 units apart; even a tiny
    // rectangle gets one.
    const int columns = std::max(1, int(std::ceil(width / unitsPerPixel)));
    const int rows = std::max(1, int(std::ceil(height / unitsPerPixel)));
    std::vector<std::uint8_t> pixels;
    pixels.reserve(4 * std::size_t(columns) * rows);
    for (int row = 0; row < rows; ++row) {
        const double vertical = shade((row + 0.5) * height / rows, height, blur);
        for (int column = 0; column < columns; ++column) {
            const double dark = vertical * shade((column + 0.5) * width / columns, width, blur);
            // At a strength of 1, the light nears 0.5 along an edge and 0.75 in a corner. A
            // greater strength may pass 1 and is cut off there.
            const double light = std::clamp(strength * (1 - dark), 0., 1.);
            pixels.insert(pixels.end(), {colour.red, colour.green, colour.blue,
                                         std::uint8_t(std::lround(255 * light))});
        }
    }
    return std::make_shared<Image>(columns, rows, Bytes(std::move(pixels)),
                                   Rect{0, 0, width, height});
}
