// StaggeredEffects are a picture with some clips in it, named fx_0, fx_1 and so on, that would all
// do the same at the same time if each of them didn't begin in a frame of its own.
#pragma once

#include "stage/Clip.h"

class StaggeredEffects : public Clip {
public:
    // The last effects may have no frame; they begin as any clip does.
    StaggeredEffects(std::shared_ptr<const Timeline> timeline, const ClassSpace& classes,
                     const std::vector<int>& fxFrames);
};
