// An addAnimPosition_302 always shows the frame of the clip that holds it. The reels of the jackpot
// are one: they are wound back and forth with that clip, as one that plays by itself would not be.
#pragma once

#include "stage/Clip.h"

class addAnimPosition_302 : public Clip {
public:
    using Clip::Clip;

private:
    void enterFrameHandler();

    const Listener following = frameEntered.listen([this] { enterFrameHandler(); });
};
