// The SiriController hands what the player does with the remote control of a TV to the one view
// that it works just now, and keeps it from everybody else.
//
// A keyboard can stand in for the remote: the arrows swipe over its pad and Enter presses it, Space
// is the Play/Pause key, Escape the Menu key.
#pragma once

#include "input/SiriView.h"
#include "stage/Stage.h"

class SiriController {
public:
    // From now on the remote works. On a phone this is never called, and no view hears of anything.
    void init(Stage& stage);

    // The current view, as long as somebody keeps it. Without one, nothing happens.
    std::weak_ptr<SiriView> view;

private:
    void handle(KeyEvent& event, bool pressed) const;

    std::vector<Listener> listeners;
};
