// The MenuPortals turn around the levels near the middle of the map: a whirl behind the button, and
// a ring in front of it. As there are never many, a few of them serve all levels in turn.
#pragma once

#include "screen/GameShell.h"

#include <array>

class MenuPortals {
public:
    MenuPortals(const GameShell& shell, Node& strip);
    ~MenuPortals() { stop(); }

    void tweenPortalsAnimation(); // on and on
    void stop();

    // Whenever the strip has moved, all are hidden first and then shown where they belong.
    void hide();
    void show(std::size_t index, const Node& level, double alpha);

private:
    struct Portal {
        std::shared_ptr<Clip> anm, overAnm;
    };

    void update();

    Tweens& tweens;
    std::array<Portal, 4> portals;
    double portalsAnmFrame = 1, portalsOverRotation = 0;
    TweenRef portalsAnmTween;
};
