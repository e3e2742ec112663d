// How directions speak of places. A PLACE is a number of units from the left, a role, or a mark in
// a role's picture, and may have an offset: 900, door, door-80, ladder.top, ladder.top+40. A Y is
// written in the same way, from the top. A mark says both, unless a Y follows.
#pragma once

#include "tools/packer/theatre/Verbs.h"

// Where a direction sends a role, and how, if it says so.
struct Target : Point {
    int frames = 0;
    std::optional<double> high; // how far a flight rises above the straight way
};

// [PLACE [Y]] [in FRAMES] [high UNITS], from a word on; without a place it is where the role
// stands.
Target targetOf(const Task& task, std::size_t first = 0);

double readHeight(const std::string& word, const Task& task);

// A place that goes with its role, such as "lever.top".
Spot readSpot(const std::string& word, const Task& task);
