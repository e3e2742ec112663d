/*
 * Keeps gestures in the order in which they were added and gives the directions of the first that
 * fits, so a special line must come before a general one.
 */
#include "tools/packer/theatre/Gestures.h"

#include <algorithm>
#include <fnmatch.h>

namespace {

bool fits(const std::string& pattern, const std::string& effect) {
    return fnmatch(pattern.c_str(), effect.c_str(), 0) == 0;
}

} // namespace

void Gestures::add(const DataNode& line, int after) {
    gestures.push_back({line.word(0), after, readDirections(line, 1)});
}

// The result points into the list, so it must not be kept across a call of `add`.
const std::vector<Direction>* Gestures::of(const std::string& effect,
                                           const std::vector<int>& heard) const {
    for (const Gesture& gesture : gestures) {
        // `heard` must be ascending. With `after` 100 and frames 40, 120 and 300 this is 2, which
        // "doorTry:2" fits.
        const auto times = heard.end() - std::ranges::upper_bound(heard, gesture.after);
        const bool counts = gesture.effect.find(':') != std::string::npos;
        if (times > 0 &&
            fits(gesture.effect, counts ? effect + ':' + std::to_string(times) : effect))
            return &gesture.directions;
    }
    return nullptr;
}
