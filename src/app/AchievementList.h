// The AchievementList is a card with all achievements, those that the player hasn't got yet in
// pale. A platform's game service has a screen of its own for that; ours borrows the game's window.
#pragma once

#include "screen/GameShell.h"

#include <set>

class AchievementList {
public:
    explicit AchievementList(const GameShell& shell)
        : shell(shell) {}

    // Shows it over the screen until a tap or the back key. The card's pictures have the
    // achievements' keys for names.
    void open(const std::set<std::string>& unlockedKeys);

private:
    void close();

    const GameShell& shell;
    NodeRef card;
    std::vector<Listener> listeners;
};
