// The SiriController hands what the player does with the remote control of a TV to the one view
// that it works just now, and keeps it from everybody else.
//
// A keyboard stands in for the remote: the arrows swipe over its pad and Enter presses it, Space is
// the Play/Pause key, Escape the Menu key.
#pragma once

#include "input/SiriView.h"

class SiriController final {
public:
    // From now on the remote works. On a phone this is never called, and no view hears of anything.
    void init(Stage& stage);
    void reset(); // as before that
    bool initialized() const { return !listeners.empty(); }

    // The current view, as long as somebody keeps it. Without one, nothing happens.
    std::weak_ptr<SiriView> view;

private:
    void keyDownHandler(KeyEvent& event) const;
    void keyUpHandler(KeyEvent& event) const;

    std::vector<Listener> listeners;
};
