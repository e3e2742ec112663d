// The CreditsRoll tells where everything in the game comes from. It rises without an end over a
// darkened screen, headed by the game's title. The player can drag it with a finger and let it
// coast, or push it with a swipe over the remote.
#pragma once

#include "screen/GameShell.h"

class CreditsRoll {
public:
    // The title is the screen's own; the roll begins where it stands.
    CreditsRoll(const GameShell& shell, NodeRef title, const std::string& version);

    void open(Node& screen);
    void close(); // the title is back in its place, above all else

    void push(int direction); // 1 is down, against the rise

private:
    void advance();
    void press();
    void drag(double deltaTime);
    void inertiaHandler(double deltaTime);           // the coasting
    void creditsEnterFrameHandler(double deltaTime); // the rise
    void creditsPostionCorrection();                 // the way round

    double fingerY() const { return shell.stage.pointerAt().y / shell.container->scaleY; }
    double sinceLastStep(); // in milliseconds

    const GameShell& shell;
    const NodeRef title, roll;
    const double titleIniY, creditsHeight;
    const double creditsMaxY;            // the lower edge of the screen
    const double creditsTitleBottomDist; // from one title to the next

    double lastGetTimer = 0;
    double vscroll = 0;           // units a frame, while it coasts
    std::optional<double> stageY; // where the finger was, while it drags the roll
    std::vector<Listener> listeners;
};
