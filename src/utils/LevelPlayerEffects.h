// The LevelPlayerEffects are what happens to the whole picture of a level: it is wound like a video
// tape when a play has failed or the player asks for it, and it shakes when a clip wants it to.
#pragma once

#include "stage/Clip.h"
#include "stage/Tweens.h"

#include <functional>
#include <limits>
#include <memory>
#include <random>
#include <vector>

class AudioController;
class PlayheadRewindEffect;
class Stage;

class LevelPlayerEffects {
public:
    // `shakeContent` is the layer that shakes, `anmRewindEffect` the overlay that plays over a clip
    // while it is wound. Without an audio controller, the tape runs silently.
    LevelPlayerEffects(Stage& stage, NodeRef shakeContent, std::shared_ptr<Clip> anmRewindEffect,
                       AudioController* audioController,
                       std::uint32_t seed = std::random_device()());
    ~LevelPlayerEffects();

    // Lets the tape effect tear bands out of the source, drawn above it: the source must have a
    // parent. The rectangle and the sizes are in the units of that parent. Without this call, the
    // tape runs with a whole picture.
    void initPlayheadRewindEffect(const NodeRef& source, double scaleFactor, Rect sourceRectangle,
                                  double bandHeight = 64, double bandDistance = 256);

    // Winds a clip to its rewind point, the frame of its first label "rewind" or frame 1, and calls
    // back when it is there. What would take no more than a tenth of a second is left out: then the
    // clip stays where it is and the callback runs before this returns. With its commands, a clip
    // that is wound forwards runs the cues of the frames that it passes.
    void rewindAnimation(std::shared_ptr<Clip> clip, std::function<void()> callback = {},
                         bool fastForwardWithCommands = false);

    // Winds several clips, the last one first. Each is shown in the container as long as it is
    // wound.
    void rewindAnimations(NodeRef container, std::vector<std::shared_ptr<Clip>> clips,
                          std::function<void()> callback = {});

    // Ends the tape effect at once, without its callback.
    void stopRewind();
    bool rewinding() const;

    // Shakes for half of the duration. Without an intensity up and down, the one across holds for
    // both.
    void shake(double duration, double intensityX = 0.5,
               double intensityY = std::numeric_limits<double>::quiet_NaN());
    void stopShake();
};
