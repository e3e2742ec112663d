// The MenuLevels are the buttons of all levels, side by side on one strip; behind the last one, the
// two endings share a column. They show how far the player has come, and the one in the middle of
// the screen is large, bright and ready to be tapped.
#pragma once

#include "screen/GameShell.h"

class MenuPortals;

class MenuLevels {
public:
    // All indices are places in the level table.
    MenuLevels(const GameShell& shell, NodeRef levels, std::function<void(int)> onTap);

    const NodeRef strip; // where the level at x is in the middle, the strip is at -x

    // The strip's place nearest to x that has a column in the middle.
    static double nearestColumn(double x);

    const std::vector<std::shared_ptr<Clip>>& clips() const { return levelsVector; }

    int count() const { return levelsVector.size(); }
    bool isEnding(int index) const { return index >= static_cast<int>(shell.numLevels); }
    bool isOpen(int index) const;
    int furthestOpen() const;

    // Shows what the player has reached and a little of what comes next.
    void layOut() const;

    // Follows the strip, which has moved.
    void updateLevelsView(MenuPortals& portals) const;

private:
    double buttonScale(int index) const;

    const GameShell& shell;
    std::vector<std::shared_ptr<Clip>> levelsVector;
    const Clip* pressed = nullptr;
    std::vector<Listener> listeners;
};
