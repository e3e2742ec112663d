// The PlayheadRewindEffect makes the picture look like a worn video tape: two bands of it are torn
// out and put back a little beside their place, whole or split into their colours.
#pragma once

#include "device/Canvas.h"
#include "stage/Node.h"

#include <random>

class PlayheadRewindEffect : public Node {
public:
    struct Settings {
        double scaleFactor = 1; // how coarse the bands are: pixels of theirs for one of the picture
        Rect sourceRectangle;   // the part of the picture in which they appear
        double bandHeight = 64;
        double bandDistance = 256; // the greatest gap between them
    };

    // The source must stand beneath the effect, never hold it.
    PlayheadRewindEffect(const NodeRef& source, const Settings& settings, std::mt19937& random);
};
