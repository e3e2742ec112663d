// The LevelButtons stand at the right edge of the screen: below, the one that plays the arrangement
// or, while a clip plays, the one that rewinds it; above, the one that pauses the game. On a TV
// they only show what the remote's Play/Pause key does; the game is paused by the Menu key.
#pragma once

#include "input/SiriView.h"
#include "screen/GameShell.h"

class LevelButtons : public Node {
public:
    explicit LevelButtons(const GameShell& shell);

    std::function<void()> onPlay, onPause, onRewind;

    // Lets the remote do what the buttons do, and nothing else.
    const std::shared_ptr<SiriView> siriPlayView = std::make_shared<SiriView>(*this);

    // The play button while the player arranges the slides, else the rewind button.
    void setArranging(bool arranging);

    void updatePlayButton(int playsLeft); // the present one included
    void showRewind(bool visible) { uIButtonRewind->visible = visible; }
    void showSkip(bool skip); // the rewind button would wind forwards

    // Where the face of the play button is.
    Point playFace() const;

private:
    std::shared_ptr<Clip> put(const char* symbol, double x, double y, std::function<void()>& press);
    void pressShown() const;

    const GameShell& shell;
    std::shared_ptr<Clip> uIButtonPlay, uIButtonRewind;
    std::vector<Listener> listeners;
};
