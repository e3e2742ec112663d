// A LevelShapesAdditionalAnimation lays a companion over a clip: another clip that always shows the
// same frame and brings what many clips have in common. It also sees to it that the clip's effects,
// the clips within it whose names begin with "fx", stand still whenever the clip does.
#pragma once

#include "stage/Clip.h"

class LevelShapesAdditionalAnimation : public Node {
public:
    // The companion is called AddAnm_shapes_ and then `addLinkage`; without a linkage there is only
    // the care for the effects. Only the first call for a clip counts.
    static void addAnimation(Clip& clip, const std::string& addLinkage);

    // Begins its work once it is a child of that clip, and the clip is on the stage.
    LevelShapesAdditionalAnimation(Clip& clip, std::string addLinkage);

private:
    void init();
    void reset() { listeners.clear(); }
    void enterFrameHandler();
    void pauseParentFX();
    void resumeParentChildren();

    Clip& clip;
    const std::string addLinkage;
    std::shared_ptr<Clip> addAnm;
    int addAnmOldFrame = 1;
    bool parentChildrenPaused = false;
    std::vector<Listener> listeners;
};
