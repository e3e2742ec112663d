// Printing turns the shapes of a sketch into the pixels of an image.
#pragma once

#include "stage/Image.h"

#include <memory>
#include <string>

// How many pixels stand for a design unit. The game's window shows fewer, a large screen more.
inline constexpr double printScale = 0.75;

// The rectangle around all that the shapes show, in their own units.
Rect inkOf(const std::string& svg);

// The image of shapes that cover this rectangle. It has a transparent rim, so that its edges stay
// smooth when it is turned.
std::shared_ptr<const Image> print(const std::string& svg, const Rect& ink);

// An image that ends sharply at the tile's edges.
std::shared_ptr<const Image> printTile(const std::string& svg, const Rect& tile);
