// A Direction tells one role what to do. A line of a scene has several, between commas:
//
//     hero reach door, door shake, +12 door open, -5 hero looks left
//
// "+12" happens so many frames later and "-5" earlier. Lines below go on in the same way, and a
// delay at their beginning holds for the whole line.
//
// What follows a condition, in its line and below it, depends on how things stood in the frame
// before that line. Each can be said with `unless` as well:
//
//     if key                  it is on the stage
//     if gate open            it shows that label or move
//     if key by hero          it keeps to him
//     if hero near gate       less than half a narrow slide apart
//     if hero:next is river   its name; Act::find tells how to speak of what stands in a slot
#pragma once

#include "data/DataNode.h"

#include <string>
#include <string_view>
#include <vector>

struct Condition {
    bool wanted = true; // false for "unless"
    std::vector<std::string> words;
    int delay = 0; // of its line
};

struct Direction {
    std::string role;
    std::string verb;
    std::vector<std::string> words;
    const DataNode* line = nullptr; // where it is told; the hero's own way is told nowhere
    int delay = 0;                  // frames
    std::vector<Condition> conditions;

    double number(std::size_t index, double otherwise) const;
    [[noreturn]] void fail(std::string_view expected) const;
};

// The directions of a line from a word on, and of the lines below it.
std::vector<Direction> readDirections(const DataNode& line, std::size_t first);
