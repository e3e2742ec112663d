/*
 * Takes over the parent's frame whenever its own frameEntered fires, unless the parent is no Clip.
 */
#include "levels/addAnimPosition_302.h"

void addAnimPosition_302::enterFrameHandler() {
    if (const auto* holder = dynamic_cast<const Clip*>(parent()))
        gotoAndStop(holder->currentFrame());
}
