// An inner glow is light along the inside of a rectangle, strongest at its edges.
#pragma once

#include "stage/Image.h"

// The picture that a SlideSelectable of that size shows.
std::shared_ptr<const Image> createSlideSelectableSelectedGlow(double width, double height);
