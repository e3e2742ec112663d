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

    // The forms in which the game looks for the name of a play's clip, one after the other.
    static constexpr unsigned CLIP_STRICT_MODES[] = {0, STRING_STRICT_MODE_PLAY,
                                                     STRING_STRICT_MODE_TOTAL};

    explicit Play(std::uint32_t num = 1, std::size_t combinationLength = 1);

    std::uint32_t initialState;

    // The option in each slot, from the left. Every slot must have one before a key is asked for;
    // what has no slot is left out.
    const std::vector<PlayableOption>& combination() const { return slots; }
    void setPlayableOptions(const std::vector<PlayableOption>& list);
    void addPlayableOptionAt(PlayableOption playableOption, std::size_t position);

    std::string toString() const { return toStringStrict(0); }
    std::string toStringStrict(unsigned strictMode = STRING_STRICT_MODE_TOTAL) const;

private:
    std::vector<PlayableOption> slots;
};
