#include "display/SlideSelectable.h"

#include "stage/Glow.h"
#include "stage/Stage.h"

#include <cmath>

namespace {

constexpr Colour paleYellow{0xff, 0xff, 0x99};
constexpr double blur = 24, strength = 2;
constexpr double swellingSeconds = 0.667; // and as long for fading

} // namespace

SlideSelectable::SlideSelectable(double width, double height)
    : Picture(innerGlow(width, height, paleYellow, blur, strength)) {}

void SlideSelectable::advance() {
    const double phase = std::fmod(stage()->now() / swellingSeconds, 2);
    alpha = isLocked ? 1 : phase < 1 ? phase : 2 - phase;
}
