#include "levels/LevelShapesAdditionalAnimation.h"

#include "stage/Stage.h"

namespace {

// Calls it for every effect, but not for those within effects.
void forEachEffect(const Node& clip, void (Clip::*call)()) {
    for (const NodeRef& node : clip.children()) {
        auto* const child = dynamic_cast<Clip*>(node.get());
        if (!child) continue;
        if (child->name.starts_with("fx"))
            (child->*call)();
        else
            forEachEffect(*child, call);
    }
}

} // namespace

void LevelShapesAdditionalAnimation::addAnimation(Clip& clip, const std::string& addLinkage) {
    constexpr auto additionalAnm = "additionalAnm";
    if (clip.child(additionalAnm)) return;
    const auto added = std::make_shared<LevelShapesAdditionalAnimation>(clip, addLinkage);
    added->name = additionalAnm;
    clip.add(added);
}

LevelShapesAdditionalAnimation::LevelShapesAdditionalAnimation(Clip& clip, std::string addLinkage)
    : clip(clip)
    , addLinkage(std::move(addLinkage))
    , listeners{shown.listen([this] { init(); })} {}

// The clip has come onto the stage. Once it has left it, it is not followed again.
void LevelShapesAdditionalAnimation::init() {
    listeners.clear();
    addAnmOldFrame = clip.currentFrame();
    if (!addLinkage.empty()) {
        addAnm = stage()->classes.makeClip("AddAnm_shapes_" + addLinkage);
        if (!addAnm) return;
        addAnm->stop();
        addAnmOldFrame = addAnm->currentFrame();
        add(addAnm);
        // What the clip does ahead of its time, its companion does too.
        listeners.push_back(clip.cueCalled.listen([this](int frame) { addAnm->runCue(frame); }));
    }
    listeners.push_back(clip.frameEntered.listen([this] { enterFrameHandler(); }));
    listeners.push_back(hidden.listen([this] { reset(); }));
}

// Who is seen in the same frame as the last time stands still.
void LevelShapesAdditionalAnimation::enterFrameHandler() {
    if (addAnm) addAnm->gotoAndStop(clip.currentFrame());
    const int frame = addAnm ? addAnm->currentFrame() : clip.currentFrame();
    if (!parentChildrenPaused) {
        if (frame == addAnmOldFrame) return pauseParentFX();
    } else if (frame > addAnmOldFrame) {
        resumeParentChildren();
    } else if (frame > 1) {
        return; // it is being wound back
    }
    addAnmOldFrame = frame;
}

void LevelShapesAdditionalAnimation::pauseParentFX() {
    parentChildrenPaused = true;
    forEachEffect(clip, &Clip::stop);
}

void LevelShapesAdditionalAnimation::resumeParentChildren() {
    parentChildrenPaused = false;
    forEachEffect(clip, &Clip::play);
}
