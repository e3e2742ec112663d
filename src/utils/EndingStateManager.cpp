#include "utils/EndingStateManager.h"

#include <algorithm>

namespace {

constexpr std::uint32_t endingStates = 3;

} // namespace

EndingStateManager::EndingStateManager(std::size_t numEndings)
    : endings(numEndings, ENDING_UNSELECTED) {}

void EndingStateManager::setEnding(std::size_t ending, std::uint32_t state) {
    endings.at(ending) = state;
}

std::uint32_t EndingStateManager::getEnding(std::size_t ending) const {
    return ending < endings.size() ? endings[ending] : ENDING_UNSELECTED;
}

// The states are the digits of a number with the base 3, the first ending's the lowest.
std::uint32_t EndingStateManager::encodeState() const {
    std::uint32_t code = 0;
    for (auto state = endings.rbegin(); state != endings.rend(); ++state)
        code = code * endingStates + *state;
    return code;
}

void EndingStateManager::decodeState(std::uint32_t code) {
    for (std::uint32_t& state : endings) {
        state = code % endingStates;
        code /= endingStates;
    }
}

void EndingStateManager::reset() {
    std::fill(endings.begin(), endings.end(), ENDING_UNSELECTED);
}
