// The ClearAlert asks the player whether he wants to begin the whole game anew.
#pragma once

#include "screen/ButtonRow.h"

class ClearAlert : public Node {
public:
    // While the question is asked, neither a finger nor the remote reaches the screen.
    ClearAlert(const GameShell& shell, Node& screen);

    // He does. The question stays until it is closed, but can't be answered again.
    std::function<void()> onAccept;

    void open();
    void close(bool now = false);

private:
    void clearAlertAcceptClick();
    void clearAlertCancelClick();
    void focusCancel(); // where the remote begins

    const GameShell& shell;
    Node& screen;
    const std::shared_ptr<Clip> picture;
    std::shared_ptr<SiriView> siriClearView;
    std::weak_ptr<SiriView> screenView; // which gets the remote back
    std::vector<Listener> buttons;
    Listener back;
};
