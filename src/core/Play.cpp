/*
 * Holds one option for each slot and joins the initial state and the options with underscores into
 * a key, whose length depends on the strict mode.
 */
#include "core/Play.h"

Play::Play(std::uint32_t num, std::size_t combinationLength)
    : initialState(num)
    , slots(combinationLength) {}

void Play::setPlayableOptions(const std::vector<PlayableOption>& list) {
    for (std::size_t slot = 0; slot < list.size(); ++slot) addPlayableOptionAt(list[slot], slot);
}

void Play::addPlayableOptionAt(PlayableOption playableOption, std::size_t position) {
    if (position < slots.size()) slots[position] = std::move(playableOption);
}

std::string Play::toStringStrict(unsigned strictMode) const {
    const bool spellsPlay = strictMode >= STRING_STRICT_MODE_PLAY;
    // Mode 2 is left out here: it spells the initial state, but not the options' states.
    const bool spellsStates =
        strictMode == STRING_STRICT_MODE_OPTSTATE || strictMode >= STRING_STRICT_MODE_TOTAL;

    std::string key;
    const auto append = [&](const std::string& part) { key += (key.empty() ? "" : "_") + part; };
    if (spellsPlay || initialState > 1) append(std::to_string(initialState));
    for (const PlayableOption& option : combination()) {
        const bool spellsState = spellsStates || option.state > 1;
        // Slide 1 with option 2 in state 1 gives "12" in mode 0 and "121" in mode 3.
        append(option.slideId + option.id + (spellsState ? std::to_string(option.state) : ""));
    }
    return key;
}
