#include "core/Play.h"

Play::Play(std::uint32_t initialState, std::size_t combinationLength)
    : initialState(initialState)
    , combination(combinationLength) {}

void Play::addPlayableOptionAt(PlayableOption option, std::size_t position) {
    if (position < combination.size()) combination[position] = std::move(option);
}

std::string Play::toStringStrict(unsigned strictMode) const {
    const bool spellsPlay = strictMode >= STRING_STRICT_MODE_PLAY;
    const bool spellsStates =
        strictMode == STRING_STRICT_MODE_OPTSTATE || strictMode >= STRING_STRICT_MODE_TOTAL;

    std::string key;
    const auto append = [&](const std::string& part) { key += (key.empty() ? "" : "_") + part; };
    if (spellsPlay || initialState > 1) append(std::to_string(initialState));
    for (const PlayableOption& option : combination) {
        const bool spellsState = spellsStates || option.state > 1;
        append(option.slideId + option.id + (spellsState ? std::to_string(option.state) : ""));
    }
    return key;
}
