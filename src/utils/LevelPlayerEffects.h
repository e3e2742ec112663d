// The LevelPlayerEffects are what happens to the whole picture of a level: it is wound like a video
// tape when a play has failed or the player asks for it, and it shakes when a clip wants it to.
#pragma once

#include "stage/Clip.h"
#include "utils/Shake.h"

#include <functional>
#include <limits>
#include <memory>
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
    LevelPlayerEffects(const LevelPlayerEffects&) = delete;
    LevelPlayerEffects& operator=(const LevelPlayerEffects&) = delete;

    // Lets the tape effect tear bands out of the source, drawn above it: the source must have a
    // parent. The rectangle and the sizes are in the units of that parent. Without this call, the
    // picture stays whole.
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
    bool rewinding() const { return tape != nullptr; }

    // Shakes for half of the duration. Without an intensity up and down, the one across holds for
    // both.
    void shake(double duration, double intensityX = 0.5,
               double intensityY = std::numeric_limits<double>::quiet_NaN());
    void stopShake();

private:
    // How much of the tape effect is drawn, so that it keeps time on any machine: from a clip that
    // is hardly moved under a whole picture to one that moves, torn, at every step.
    enum class Profile { Worst, Low, Medium, High, Best };

    // A clip on its way to its rewind point.
    struct Tape {
        std::shared_ptr<Clip> clip;
        double seconds;
        std::function<void()> callback;
        bool runsPassedCues = false;
        bool oneOfSeveral = false; // whose noise goes on from one to the next

        double frame = 0; // where it has got
        int destination = 0;
        bool backwards = true;
        Listener start;
        TweenRef tween;

        int steps = 0; // since the last measurement
        double lastStep = 0, measured = 0;
        bool odd = false;
    };

    void wind(Tape next);
    void windLast(NodeRef container, std::vector<std::shared_ptr<Clip>> clips,
                  double secondsPerFrame, std::function<void()> callback);
    void prepareSound();
    void start();
    void step();
    void moveClip();
    void tear();
    void measure();
    void finish();
    void letGo();
    void stopLoops();

    static Profile profileAfter(Profile profile, int milliseconds);

    Stage& stage;
    const std::shared_ptr<Clip> anmRewindEffect;
    AudioController* const audio;
    std::mt19937 random;
    std::shared_ptr<PlayheadRewindEffect> torn;

    std::unique_ptr<Tape> tape; // while one runs
    Profile profile = Profile::Medium;

    Shake shaking;
};
