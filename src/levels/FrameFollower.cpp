/*
 * Takes over the parent's frame before Clip::advance() runs; under a parent that is no Clip, it
 * only advances.
 */
#include "levels/FrameFollower.h"

void FrameFollower::advance() {
    if (const auto* holder = dynamic_cast<const Clip*>(parent()))
        gotoAndStop(holder->currentFrame());
    Clip::advance();
}
