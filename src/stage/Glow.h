// The glow along the inside of a rectangle, strongest at its edges: what marks a thing that has the
// remote's focus.
#pragma once

#include "stage/Image.h"

#include <memory>

// `blur` is how far the light reaches from the edges, in the rectangle's units; `strength` makes it
// brighter, up to the colour itself.
std::shared_ptr<const Image> innerGlow(double width, double height, Colour colour, double blur,
                                       double strength);
