// The ProgressRecord is all that the game remembers of a player from one launch to the next.
#pragma once

#include "data/Value.h"

#include <cstdint>

struct ProgressRecord {
    std::uint32_t level = 0;       // the highest unlocked level, as a place in the level table
    std::int32_t levelIntro = -1;  // the highest one whose intro was watched to its end
    std::uint32_t end = 0;         // the ending completed last; 0 for none
    std::uint32_t extra = 0;       // the extras collected, one bit each
    std::uint32_t extraViewed = 0; // their pictures already looked at, in the same order
    std::uint32_t ending = 0; // the states of the endings, as the EndingStateManager packs them

    // What an object lacks, or has as something else than a number, is as at the beginning.
    static ProgressRecord fromObject(const Value& object);
    Value toObject() const;

    bool operator==(const ProgressRecord&) const = default;
};
