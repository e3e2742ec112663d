#include "display/SlideSelectable.h"

#include "stage/Glow.h"
#include "stage/Stage.h"

#include <cmath>

namespace {

constexpr Colour yellow{0xff, 0xd7, 0x5e}; // which also shines around a chosen button
constexpr double blur = 90, strength = 3;
constexpr double swellingSeconds = 0.667; // and as long for fading

} // namespace

SlideSelectable::SlideSelectable(double width, double height)
    : Picture(innerGlow(width, height, yellow, blur, strength)) {}

void SlideSelectable::advance() {
    const double phase = std::fmod(stage()->now() / swellingSeconds, 2);
    alpha = isLocked ? 1 : phase < 1 ? phase : 2 - phase;
}
