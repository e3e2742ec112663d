// Gestures tell what an effect shows: "heroVHappy" is a laughing face in the hero's bubble,
// "doorTry" the hero at the door and the door shaking. A gesture is a line of text,
//
//     heroVHappy*     hero says happy
//     doorTry:2       hero says angry              # the second time that it is heard
//     doorTry         hero reach door, door shake
//
// and the first line that fits an effect serves.
#pragma once

#include "tools/packer/theatre/Direction.h"

class Gestures {
public:
    // The line must outlive the gestures. It only speaks of what is heard after frame `after`.
    void add(const DataNode& line, int after = 0);

    // For the latest of the frames in which the effect has been heard; nothing when no line fits.
    const std::vector<Direction>* of(const std::string& effect,
                                     const std::vector<int>& heard) const;

private:
    struct Gesture {
        std::string effect; // may be a pattern, with "*" for any text
        int after;
        std::vector<Direction> directions;
    };

    std::vector<Gesture> gestures;
};
