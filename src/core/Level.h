// A Level is one row of the level table: what the level is called, how often it must be won, and
// which extra hides in it.
#pragma once

#include "data/Value.h"

#include <cstdint>
#include <optional>
#include <string>

struct Level {
    std::string codename; // names the level's package and begins the names of its clips
    std::optional<std::string> title = ""; // carried, never shown
    std::uint32_t numPlays = 1;            // plays to be won in a row
    std::uint32_t extra = 0;               // the number of its extra, from 1; 0 when it has none
    std::int32_t index = -1;               // its place in the table, from 0

    // Reads the keys `codename`, `title`, `plays`, `extra` and `index`; each may be missing.
    static Level fromObject(const Value& row);
    Value toObject() const; // the row without its place
    std::string toXML() const;

    std::string toString() const; // for the debug log
};
