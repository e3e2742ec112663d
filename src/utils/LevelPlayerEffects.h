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
    // How much of the tape effect is drawn, so that it keeps time on any machine: from a clip that
    // is hardly moved under a whole picture to one that moves, torn, at every step.
    enum UpdateProfile : unsigned {
        UPDATE_PROFILE_WORST,
        UPDATE_PROFILE_LOW,
        UPDATE_PROFILE_MEDIUM,
        UPDATE_PROFILE_HIGH,
        UPDATE_PROFILE_BEST
    };

    static constexpr double notGiven = std::numeric_limits<double>::quiet_NaN();

    LevelPlayerEffects(Stage& stage, NodeRef shakeContent, std::shared_ptr<Clip> anmRewindEffect,
                       AudioController* audioController,
                       std::uint32_t seed = std::random_device()());
    ~LevelPlayerEffects();
    LevelPlayerEffects(const LevelPlayerEffects&) = delete;
    LevelPlayerEffects& operator=(const LevelPlayerEffects&) = delete;

    NodeRef shakeContent;                  // the layer that shakes
    std::shared_ptr<Clip> anmRewindEffect; // the overlay that plays over a clip while it is wound
    AudioController* audioController;      // without one, the tape runs silently

    // Lets the tape effect tear bands out of the source, drawn above it: the source must have a
    // parent. The rectangle and the sizes are in the units of that parent. Without this call, the
    // picture stays whole.
    std::shared_ptr<PlayheadRewindEffect>
    initPlayheadRewindEffect(const NodeRef& source, double scaleFactor, Rect sourceRect,
                             double bandHeight = 64, double bandDistance = 256);

    // Winds a clip to its rewind point, the frame of its first label "rewind" or frame 1, and calls
    // back when it is there. Without a duration, the distance decides how many seconds it takes.
    // What would take no more than a tenth of a second is left out: then the clip stays where it is
    // and the callback runs before this returns. A clip that is marked "fastForwardWithCommands"
    // and wound forwards runs the cues of the frames that it passes.
    void rewindAnimation(std::shared_ptr<Clip> clip, std::function<void()> callback = {},
                         double duration = notGiven);

    // Winds several clips, the last one first. Each is shown in the container as long as it is
    // wound.
    void rewindAnimations(NodeRef container, std::vector<std::shared_ptr<Clip>> clips,
                          std::function<void()> callback = {});

    // Ends the tape effect at once, without its callback.
    void stopRewind();
    bool rewinding() const { return tape != nullptr; }

    // The picture is whole until the tape tears it again.
    void hideBands();

    // Shakes for half of the duration. Without an intensity up and down, the one across holds for
    // both.
    void shake(double duration, double intensityX = 0.5, double intensityY = notGiven);
    void stopShake();

private:
    // A clip on its way to its rewind point.
    struct Tape {
        std::shared_ptr<Clip> clip;
        double seconds;
        std::function<void()> callback;
        bool oneOfSeveral = false; // whose noise goes on from one to the next

        double frame = 0; // where it has got
        int destination = 0;
        bool backwards = true;
        bool runsPassedCues = false;
        Listener start;
        TweenRef rewindTween;

        int steps = 0;                     // since the last measurement
        double lastStep = 0, measured = 0; // in real time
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

    static UpdateProfile profileAfter(UpdateProfile profile, int milliseconds);

    Stage& stage;
    std::mt19937 random;
    std::shared_ptr<PlayheadRewindEffect> rewindPlayheadEffect;

    std::unique_ptr<Tape> tape; // while one runs
    UpdateProfile updateProfile = UPDATE_PROFILE_MEDIUM;

    Shake shaking;
};
