/*
 * Plays a clip by tweening a frame number from 1 to the last frame and showing the nearest whole
 * one; each finished run starts the next.
 */
#include "screen/LoopedClip.h"

#include <cmath>

namespace {

constexpr double framesPerSecond = 30;

} // namespace

LoopedClip::LoopedClip(std::shared_ptr<Clip> loopedClip, Node& layer, Tweens& tweens)
    : clip(std::move(loopedClip))
    , tweens(tweens) {
    clip->gotoAndStop(1);
    clip->openToPointer(false);
    layer.add(clip);
    loop();
}

LoopedClip::~LoopedClip() {
    // The tween writes to frame and its callbacks capture this, so it must not outlive the object.
    tween->kill();
    clip->leave();
}

void LoopedClip::loop() {
    frame = 1;
    const int last = clip->totalFrames();
    // A clip of 60 frames takes 60 / 30 = 2 seconds for a run.
    tween = tweens.move(property(frame), last, last / framesPerSecond,
                        {.onUpdate = [this] { clip->gotoAndStop(std::lround(frame)); },
                         .onComplete = [this] { loop(); }});
}
