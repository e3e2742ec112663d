// The EndingStateManager knows how far the player has come with each of the story's endings, and
// packs that into the one number that the progress record keeps.
#pragma once

#include <cstdint>
#include <vector>

class EndingStateManager {
public:
    static constexpr std::uint32_t ENDING_UNSELECTED = 0;
    static constexpr std::uint32_t ENDING_SELECTED = 1; // chosen in the last regular level
    static constexpr std::uint32_t ENDING_VIEWED = 2;   // watched to its end

    explicit EndingStateManager(std::size_t numEndings);

    // Endings are counted from 0.
    void setEnding(std::size_t endingIndex, std::uint32_t state);
    std::uint32_t getEnding(std::size_t endingIndex) const;

    std::uint32_t encodeState() const;
    void decodeState(std::uint32_t code);
    void reset();

private:
    static constexpr std::uint32_t ENDING_STATE_BASE = 3;

    std::vector<std::uint32_t> endings;
};
