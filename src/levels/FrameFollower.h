// A FrameFollower always shows the frame of the clip that holds it. What it shows is wound back and
// forth together with that clip, as a clip that plays by itself would not be.
#pragma once

#include "stage/Clip.h"

class FrameFollower : public Clip {
public:
    using Clip::Clip;

    void advance() override;
};
