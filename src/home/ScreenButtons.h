// The ScreenButtons of a screen are pressed with a finger or with a key, as long as the screen is
// shown and takes presses. What a remote control does counts as a key: a swipe as an arrow, a press
// as Select.
#pragma once

#include "player/GameShell.h"

#include <map>

class ScreenButtons {
public:
    ScreenButtons(const GameShell& shell, Node& screen);

    // The child of that name in the screen's picture; without one there is only the key.
    void add(const Node& picture, const char* name, Key key, std::function<void()> press);
    void add(Key key, std::function<void()> press) { keys[key] = std::move(press); }

private:
    void listen();
    void setUpView();
    bool press(Key key) const; // whether the screen has a use for it

    const GameShell& shell;
    Node& screen;
    std::map<Key, std::function<void()>> keys;
    std::vector<Listener> listeners;
    Listener keyListener;
    const std::shared_ptr<SiriView> siriView = std::make_shared<SiriView>();
    std::weak_ptr<SiriView> viewBelow; // which gets the remote back
};
