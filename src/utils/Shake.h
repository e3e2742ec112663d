// A Shake makes a layer tremble around its place, less and less, until it lies still again.
#pragma once

#include "stage/Node.h"
#include "stage/Tweens.h"

#include <random>

class Shake {
public:
    Shake(Tweens& tweens, std::mt19937& random);
    ~Shake();
    Shake(const Shake&) = delete;
    Shake& operator=(const Shake&) = delete;

    // At first the layer is thrown up to so many of its own units aside and up or down.
    void start(NodeRef shaken, double seconds, double reachX, double reachY);
    void stop();

private:
    // One of the two ways in which the layer is thrown.
    struct Way {
        double reach = 0;
        bool negative = false; // the side that is next
    };

    double next(Way& way);
    double chance(); // from 0 to 1

    Tweens& tweens;
    NodeRef layer; // the one shaken last
    std::mt19937& random;
    Way across, upright;
    TweenRef shakeTween;
};
