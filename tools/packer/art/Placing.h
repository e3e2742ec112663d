// A Placing says where drawn shapes go, and how.
#pragma once

#include <string>

struct Placing {
    double x = 0, y = 0;
    double scaleX = 1, scaleY = 1;
    double turn = 0; // degrees, clockwise
    double alpha = 1;

    // The shapes, as SVG, in a group that puts them there.
    std::string around(const std::string& svg) const;
};

// The same shapes, moved so that they stand on the origin with their middle.
std::string standing(const std::string& svg);
