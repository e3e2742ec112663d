// Whole numbers as they stand in the texts of levels.
#pragma once

#include "data/DataNode.h"

constexpr int mostFrames = 1'000'000; // more than nine hours

int readWhole(const DataNode& line, std::size_t index, int least, int most,
              std::string_view expected);

// Frames or states from one to another, such as "7-90"; "7" is that one alone and "7-" has no end.
struct Stretch {
    int from = 1, to = mostFrames;

    bool holds(int number) const { return number >= from && number <= to; }
};

Stretch readStretch(const DataNode& line, std::size_t index, int most, std::string_view expected);
