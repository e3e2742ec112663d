// A ClipPlayer plays one clip of a level, the intro or an outcome, and tells when it comes to its
// rewind point and to its end. The clip stands on its layer as long as the player is there.
//
// On Android a sound is heard a little after it was asked for. There the cue of each frame runs
// twice: a few frames ahead of its time, when it may only start sounds, and on time, when it may do
// all but that. The last frame's cue only runs on time, for it stops the clip and decides the play.
#pragma once

#include "screen/GameShell.h"

class ClipPlayer {
public:
    ClipPlayer(std::shared_ptr<Clip> clip, const NodeRef& layer, const GameShell& shell);
    ~ClipPlayer();

    const std::shared_ptr<Clip> clip;

    std::function<void()> onRewindPoint; // the playhead has reached it
    std::function<void()> onLastFrame;
    std::function<void()> onEnd; // the last frame was shown; the player may be let go of now

    void start();
    void halt(); // for good

    // Both leave a clip alone that stands still by itself.
    void pause();
    void resume();

    // Whether a cue is running ahead of its time just now.
    bool anticipating() const { return ahead; }

private:
    void enterFrameHandler();
    void endAnimationHandler();
    void androidSoundAnticipationHandler();
    void anmExitFrameHandler();
    void androidPlayAnticipatedSound(int frame);

    const GameShell& shell;
    Listener entered, left;
    int rewindFrame = 0; // while the playhead is before it
    int anticipated = 0; // the last frame whose cue has run ahead of its time
    bool ahead = false;
    bool ended = false;
    bool paused = false;
    bool playsOn = false; // when it is resumed
};
