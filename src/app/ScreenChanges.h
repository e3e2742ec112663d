// The ScreenChanges let one screen follow another behind the black overlay: the picture grows dark,
// the old screen goes, the new one comes, and the picture grows bright again.
#pragma once

#include "stage/Node.h"
#include "stage/Tweens.h"

class ScreenChanges {
public:
    // Both screens and overlay stand in the container.
    ScreenChanges(Tweens& tweens, NodeRef container, NodeRef blackOverlay);

    const NodeRef blackOverlay; // in the container only while the picture isn't bright

    // Every change is begun first. Only one can be: false while another one is under way.
    bool begin();

    // Lets the picture grow dark, takes the present screen away and calls.
    void leave(double seconds, std::function<void()> then);

    // Shows the next screen, which ends the change. The picture waits a little before it grows
    // bright.
    void put(NodeRef screen, double delay = 0);

    const NodeRef& currentScreen() const { return screen; }

private:
    void fade(double alpha, double seconds, double delay, std::function<void()> then);

    Tweens& tweens;
    const NodeRef container;
    NodeRef screen;
    TweenRef fading;
    bool changing = false;
};
