// The MenuDrag lets the player's finger pull the strip of the level map. When he lets go, it glides
// on to the nearest level; beyond its ends it gives way like a rubber band.
#pragma once

#include "player/GameShell.h"

class MenuDrag {
public:
    // The strip comes to rest at multiples of `snap`, from `minPosition` to 0.
    MenuDrag(const GameShell& shell, NodeRef strip, int snap, std::function<void()> onMove);

    double minPosition = 0;

    void press();
    void stop(); // where it is

    double distance() const; // since the finger came down

private:
    void follow();
    void release();
    void settle();

    const GameShell& shell;
    const NodeRef strip;
    const int snap;
    const std::function<void()> onMove;

    double stageX = 0;      // where the finger was a frame ago, in pixels
    double levelsDragX = 0; // where the strip was when the finger came down
    double vscroll = 0;     // how far it went in the last frame
    double inertiaX = 0;    // where it comes to rest
    Listener moving, lettingGo;
};
