#include "core/Play.h"

#include <algorithm>

Play::Play(std::uint32_t initialState, std::size_t combinationLength)
    : initialState(initialState)
    , entries(combinationLength) {}

void Play::setPlayableOptions(const std::vector<PlayableOption>& options) {
    std::copy_n(options.begin(), std::min(options.size(), entries.size()), entries.begin());
}

void Play::addPlayableOptionAt(PlayableOption option, std::size_t position) {
    if (position < entries.size()) entries[position] = std::move(option);
}

std::string Play::toStringStrict(unsigned strictMode) const {
    const bool spellsPlay = strictMode >= STRING_STRICT_MODE_PLAY;
    const bool spellsStates =
        strictMode == STRING_STRICT_MODE_OPTSTATE || strictMode >= STRING_STRICT_MODE_TOTAL;

    std::string key;
    const auto append = [&](const std::string& part) { key += (key.empty() ? "" : "_") + part; };
    if (spellsPlay || initialState > 1) append(std::to_string(initialState));
    for (const PlayableOption& entry : entries) {
        const bool spellsState = spellsStates || entry.state > 1;
        append(entry.slideId + entry.id + (spellsState ? std::to_string(entry.state) : ""));
    }
    return key;
}
