// Gestures tell what an effect shows: "heroVHappy" is a laughing face in the hero's bubble,
// "doorTry" the hero at the door and the door shaking. A gesture is a line of text,
//
//     heroVHappy*     hero says happy
//     doorTry         hero reach door, door shake
//
// and the first line that fits an effect serves. "+12 door open" happens 12 frames later, and so
// does all that stands on a line of its own below:
//
//     doorSlam        hero reach door, door shut
//         +12  hero scared, hero says worried
#pragma once

#include "data/DataNode.h"

#include <string>
#include <string_view>
#include <vector>

// What one role does: its name, the verb, and the words that go with it.
struct Direction {
    std::string role;
    std::string verb;
    std::vector<std::string> words;
    const DataNode* line = nullptr; // where it is told; the hero's own way is told nowhere
    int delay = 0;                  // frames

    double number(std::size_t index, double otherwise) const;
    [[noreturn]] void fail(std::string_view expected) const;
};

// The directions of a line from a word on, separated by commas.
std::vector<Direction> readDirections(const DataNode& line, std::size_t first);

class Gestures {
public:
    // The line must outlive the gestures.
    void add(const DataNode& line);

    // Nothing when no line fits.
    const std::vector<Direction>* of(const std::string& effect) const;

private:
    struct Gesture {
        std::string effect; // may be a pattern, with "*" for any text
        std::vector<Direction> directions;
    };

    std::vector<Gesture> gestures;
};
