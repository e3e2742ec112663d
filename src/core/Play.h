// A Play is an arrangement that the player has submitted. It spells the key by which the clip that
// tells its outcome is named, such as "2_112_21": the initial state, then from left to right each
// slide's number with the number and the state of its option.
#pragma once

#include "core/PlayableOption.h"

#include <vector>

class Play {
public:
    // How much a key spells out. The compact form, 0, leaves out every state that is 1.
    static constexpr unsigned STRING_STRICT_MODE_OPTSTATE = 1; // every option's state
    static constexpr unsigned STRING_STRICT_MODE_PLAY = 2;     // the initial state
    static constexpr unsigned STRING_STRICT_MODE_TOTAL = 3;    // both

    explicit Play(std::uint32_t initialState = 1, std::size_t combinationLength = 1);

    std::uint32_t initialState;

    // One entry for each slot, from left to right. All must be set before a key is asked for.
    const std::vector<PlayableOption>& combination() const { return entries; }
    void setPlayableOptions(const std::vector<PlayableOption>& options);
    void addPlayableOptionAt(PlayableOption option, std::size_t position);

    std::string toString() const { return toStringStrict(0); }
    std::string toStringStrict(unsigned strictMode = STRING_STRICT_MODE_TOTAL) const;

private:
    std::vector<PlayableOption> entries;
};
