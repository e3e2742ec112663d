// The figures that play behind the title and behind a TV's settings. They are the child `figures`
// of the backdrop, and step out while the credits show others of their kind.
#pragma once

#include "screen/PartOf.h"

// All figures are made for this pace, whatever that of the screen is.
inline constexpr double figuresFrameRate = 30;

inline void showFigures(const Node& backdrop, bool visible) {
    partOf(backdrop, "figures")->visible = visible;
}
