// The LevelButtons stand at the right edge of the screen: below, the one that plays the arrangement
// or, while a clip plays, the one that rewinds it; above, the one that pauses the game. On a TV
// they only show which key of the remote does it, and there is none for the pause.
#pragma once

#include "player/GameShell.h"

class LevelButtons : public Node {
public:
    explicit LevelButtons(const GameShell& shell);

    std::function<void()> onPlay, onPause, onRewind;

    // The play button while the player arranges the slides, else the rewind button.
    void setArranging(bool arranging);

    void showPlaysLeft(int plays); // the present one included
    void showRewind(bool visible) { rewind->visible = visible; }
    void showSkip(bool skip); // the rewind button would wind forwards

    // Where the face of the play button is.
    Point playFace() const;

private:
    std::shared_ptr<Clip> put(const char* symbol, double x, double y, std::function<void()>& press);

    const GameShell& shell;
    std::shared_ptr<Clip> play, rewind;
    std::vector<Listener> listeners;
};
