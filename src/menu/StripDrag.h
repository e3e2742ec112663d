// A StripDrag lets the player's finger pull a strip to and fro. Beyond its ends the strip gives way
// like a rubber band; when he lets go, it glides to where its owner wants it.
#pragma once

#include "screen/GameShell.h"

class StripDrag {
public:
    // How a strip glides: the share of the way that it covers in a frame, what is left of its swing
    // after one, and how near it has to come to be there.
    struct Glide {
        double inertiaFrict, vscrollFrict, nearness;
    };

    StripDrag(const GameShell& shell, NodeRef strip, Glide glide);

    double minPosition = 0, maxPosition = 0;

    // Where the strip is to rest, once the finger has let go. `swing` is how far it went in the
    // last frame; the owner may give it another one.
    std::function<double(double& swing)> restAt;

    std::function<void()> onMove, onRest; // each may be absent

    void downHandler();
    void stop(); // where it is

    double distance() const; // since the finger came down

private:
    void draggingHandler();
    void upHandler();
    void inertiaHandler();

    const GameShell& shell;
    const NodeRef strip;
    const Glide glide;

    double stageX = 0; // where the finger was a frame ago, in pixels
    double dragX = 0;  // where the strip was when the finger came down
    double vscroll = 0;
    double inertiaX = 0; // where it comes to rest
    Listener moving, lettingGo;
};
