// The Storyboard reads from the cues of all clips when the hero gets to which slot.
//
// Take the clips of all arrangements that are alike up to a slot and part there: they go the same
// way until the hero gets to that slot, and the first frame in which they sound different is the
// moment. Where no choice for a slot makes any difference, he never got that far.
#pragma once

#include "tools/packer/level/Arrangement.h"
#include "tools/packer/level/ClipSheet.h"

#include <map>
#include <string>
#include <vector>

class Storyboard {
public:
    Storyboard(const Scene& scene, const std::vector<ClipSheet>& clips);

    bool knows(const std::string& key) const { return outcomes.contains(key); }

    // The frame in which the hero reaches each slot of an outcome, from left to right; 0 for a slot
    // that he doesn't reach.
    std::vector<int> arrivals(const std::string& key) const;

private:
    struct Outcome {
        Arrangement arrangement;
        std::vector<std::pair<int, std::string>> sounds; // by their frames
    };

    static int parting(const Outcome& one, const Outcome& other);

    std::map<std::string, Outcome> outcomes;
};
