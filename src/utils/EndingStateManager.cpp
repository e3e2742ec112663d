/*
 * Keeps one state for each ending and turns them all into a single number in base 3 and back.
 */
#include "utils/EndingStateManager.h"

#include <algorithm>

EndingStateManager::EndingStateManager(std::size_t numEndings)
    : endings(numEndings, ENDING_UNSELECTED) {}

// An index out of range throws std::out_of_range here, while `getEnding` answers it with
// ENDING_UNSELECTED.
void EndingStateManager::setEnding(std::size_t endingIndex, std::uint32_t state) {
    endings.at(endingIndex) = state;
}

std::uint32_t EndingStateManager::getEnding(std::size_t endingIndex) const {
    return endingIndex < endings.size() ? endings[endingIndex] : ENDING_UNSELECTED;
}

// The states are the digits of one number, the first ending's the lowest.
std::uint32_t EndingStateManager::encodeState() const {
    std::uint32_t code = 0;
    // Goes from the last ending to the first: states 1, 0, 2 make 2, then 6, then 19.
    for (auto state = endings.rbegin(); state != endings.rend(); ++state)
        code = code * ENDING_STATE_BASE + *state;
    return code;
}

void EndingStateManager::decodeState(std::uint32_t code) {
    for (std::uint32_t& state : endings) {
        // Takes the lowest digit first, so 19 gives 1, 0, 2 again; digits beyond the number of
        // endings are dropped.
        state = code % ENDING_STATE_BASE;
        code /= ENDING_STATE_BASE;
    }
}

void EndingStateManager::reset() {
    std::fill(endings.begin(), endings.end(), ENDING_UNSELECTED);
}
