// The Expert is a player who knows every answer. He only has a finger.
#pragma once

#include "rehearsal/SlideArranger.h"

class Expert {
public:
    explicit Expert(Rehearsal& rehearsal)
        : rehearsal(rehearsal) {}

    // Wins the level that has just begun, with a certain last state if one is given, and picks up
    // its extra. Whether another level has begun.
    bool winLevel(std::uint32_t lastState = 0);

private:
    Rehearsal& rehearsal;
    SlideArranger arranger{rehearsal};
};
