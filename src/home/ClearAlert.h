// The ClearAlert asks the player whether he wants to begin the whole game anew.
#pragma once

#include "home/ScreenButtons.h"

class ClearAlert : public Node {
public:
    // The screen takes no presses while it is asked over it.
    ClearAlert(const GameShell& shell, Node& screen);

    std::function<void()> onAccept;

    void open();
    void close(bool now = false);

private:
    void accept();
    void cancel();

    const GameShell& shell;
    Node& screen;
    ScreenButtons buttons;
};
