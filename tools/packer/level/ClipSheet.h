// A ClipSheet is what a level's `cues` file says of one clip: how long it is and what it does in
// which frame.
#pragma once

#include "stage/Timeline.h"

#include <string>
#include <vector>

// The effect that a command plays, such as "birds"; a null pointer for any other command.
const std::string* effectOf(const Command& command);

// A picture that the game asks a clip for by name, such as "extra" or "title".
struct ChildSpan {
    std::string name;
    int from = 1, to = 1;
};

struct ClipSheet {
    std::string key; // "intro", a combination key such as "12_23", or the name of a class
    int frames = 1;
    std::vector<Cue> cues;
    std::vector<Label> labels;
    std::vector<ChildSpan> children;

    // Whether the clip tells how an arrangement ends.
    bool isOutcome() const;

    // Whether the level's slides are played in it: in every outcome, and in the intro.
    bool playsSlides() const;

    // The name of its class, such as "Anm_forest_12_23".
    std::string className(const std::string& codename) const;
};
