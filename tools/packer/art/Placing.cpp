/*
 * Wraps SVG in a group that moves, turns, scales and fades it; standing() first measures the
 * shapes with inkOf().
 */
#include "tools/packer/art/Placing.h"

#include "tools/packer/art/Print.h"

#include <sstream>

std::string Placing::around(const std::string& svg) const {
    std::ostringstream group;
    // SVG applies the last transform first: with scale 2, turn 90 and place 5 5, the point 10 0
    // goes to 20 0, 0 20 and then 5 25.
    group << "<g transform=\"translate(" << x << ' ' << y << ')';
    if (turn != 0) group << " rotate(" << turn << ')';
    if (scaleX != 1 || scaleY != 1) group << " scale(" << scaleX << ' ' << scaleY << ')';
    group << '"';
    if (alpha != 1) group << " opacity=\"" << alpha << '"';
    group << '>' << svg << "</g>";
    return group.str();
}

std::string standing(const std::string& svg) {
    const Rect ink = inkOf(svg);
    return Placing{.x = -ink.x - ink.width / 2, .y = -ink.bottom()}.around(svg);
}
