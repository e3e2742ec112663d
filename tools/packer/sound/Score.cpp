/*
 * Takes the settings of how something is played out of single lines, and reads values off the
 * curves that notes follow.
 */
#include "tools/packer/sound/Score.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string_view>

bool Manner::read(const DataNode& line) {
    // These replace the value they find, while loudness multiplies and pitch and brightness add to
    // it. So with "loud 0.5" twice, a quarter is left.
    static const std::map<std::string_view, double Manner::*> values = {
        {"pan", &Manner::pan},       {"echo", &Manner::echo}, {"touch", &Manner::touch},
        {"attack", &Manner::attack}, {"ring", &Manner::ring},
    };
    const std::string& what = line.word(0);
    if (const auto value = values.find(what); value != values.end()) {
        this->*value->second = line.number(1);
    } else if (what == "loud") {
        loud *= line.number(1);
    } else if (what == "pitch") {
        pitch += line.number(1);
    } else if (what == "bright") {
        bright += line.number(1);
    } else if (what == "vibrato") {
        vibratoDepth = line.number(1, "how many semitones");
        vibratoSpeed = line.number(2, "how often a second");
    } else {
        return false;
    }
    return true;
}

// The curve needs at least one point. With three points, place 0.25 is point 0.5, halfway from the
// first to the second.
double pointAlong(const std::vector<double>& curve, double place) {
    const double point = std::clamp(place, 0.0, 1.0) * double(curve.size() - 1);
    const std::size_t before = std::size_t(point);
    // At place 1 there is no next point, so the last one is used twice.
    const std::size_t after = std::min(before + 1, curve.size() - 1);
    return std::lerp(curve[before], curve[after], point - double(before));
}
