#include "desktop/Landmark.h"

#include "desktop/VirtualScreen.h"

#include <cstdlib>
#include <stdexcept>

namespace {

constexpr int side = 40; // of the square that is compared, which lies within any button

// Of a colour channel, on average: two renderers don't draw an edge quite alike.
constexpr int tolerance = 10;

} // namespace

Landmark::Landmark(Rehearsal& rehearsal, const std::string& name) {
    if (!rehearsal.waitUntil([&] { return rehearsal.seen(name) != nullptr; }))
        throw std::runtime_error("The rehearsal never shows " + name);
    middle = rehearsal.seen(name)->toScreen() * Point{};
    rehearsed = rehearsal.look();
}

bool Landmark::isIn(const Bytes& picture) const {
    const int left = middle.x - side / 2, top = middle.y - side / 2;
    int difference = 0;
    for (int y = top; y < top + side; ++y)
        for (int x = left; x < left + side; ++x)
            for (int channel = 0; channel < 3; ++channel) {
                const int at = (y * VirtualScreen::width + x) * 4 + channel;
                difference += std::abs(picture.data()[at] - rehearsed.data()[at]);
            }
    return difference <= tolerance * side * side * 3;
}
