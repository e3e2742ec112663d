// The MineScene is the one scene with depth: its child without a name is seen in perspective, with
// all that it holds.
#pragma once

#include "stage/Clip.h"

class MineScene : public Clip {
public:
    MineScene(std::shared_ptr<const Timeline> timeline, const ClassSpace& classes);

private:
    const Listener addedToStage;
};
