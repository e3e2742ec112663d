// The LevelExtra is a picture that hides in some of the levels. A clip in which the hero comes
// across it collects it, once and for all, even when the play then fails.
#pragma once

#include "screen/GameShell.h"

class LevelExtra {
public:
    // The number of the level's extra, from 1; 0 for a level that has none.
    LevelExtra(std::uint32_t number, const GameShell& shell);

    bool collected() const;
    void collect(const Clip& clip);

    // A clip that is about to play doesn't show again what the player has already.
    void hideIfCollected(const Clip& clip) const;

private:
    const std::uint32_t number;
    const GameShell& shell;
    bool extraCollected = false; // during this visit, even if the record has no bit for it
};
