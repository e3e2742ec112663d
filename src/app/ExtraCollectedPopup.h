// The ExtraCollectedPopup comes up from below when the player has found an extra, tells him that a
// picture waits in the gallery, and sinks again.
#pragma once

#include "app/Layout.h"
#include "screen/GameShell.h"

class ExtraCollectedPopup {
public:
    ExtraCollectedPopup(const GameShell& shell, const Layout& layout);

    void showExtraCollectedPopup();

private:
    void hideExtraCollectedPopup();
    void move(double y, double seconds, double delay, std::function<void()> then);

    const GameShell& shell;
    const Layout& layout;
    const std::shared_ptr<Clip> popup;
    const double outOfView;
    TweenRef motion;
};
