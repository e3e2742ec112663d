/*
 * Two moments of each frame drive the player: on leaving a frame it checks for the rewind point
 * and the end, on entering one it reports the end or runs cues ahead. The end therefore takes two
 * steps, onLastFrame when the last frame is left and onEnd at the next entering, which waits while
 * the player is paused.
 */
#include "player/ClipPlayer.h"

#include "audio/AudioController.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int androidFramesAnticipation = 4;

} // namespace

ClipPlayer::ClipPlayer(std::shared_ptr<Clip> playedClip, const NodeRef& layer,
                       const GameShell& shell)
    : clip(std::move(playedClip))
    , shell(shell) {
    clip->openToPointer(false);
    layer->add(clip);
    if (const Label* label = clip->label("rewind")) rewindFrame = label->frame;
}

ClipPlayer::~ClipPlayer() {
    halt();
    clip->leave();
}

void ClipPlayer::start() {
    if (shell.android) {
        shell.audioController.audioPlayCommandsEnabled = false;
        // Nothing has run ahead yet, so the cues of frames 1 to 4 start their sounds at once, as
        // far as the clip has them.
        androidPlayAnticipatedSound(androidFramesAnticipation);
    }
    entered = clip->frameEntered.listen([this] { enterFrameHandler(); });
    left = clip->frameLeft.listen([this] { anmExitFrameHandler(); });
}

void ClipPlayer::halt() {
    entered = left = nullptr;
    playsOn = false;
    clip->halt();
}

void ClipPlayer::pause() {
    // A second pause must not ask the clip again: it stands still by now, and playsOn would become
    // false.
    if (std::exchange(paused, true)) return;
    playsOn = clip->playing();
    clip->stop();
}

void ClipPlayer::resume() {
    if (std::exchange(paused, false) && playsOn) clip->play();
}

void ClipPlayer::enterFrameHandler() {
    if (paused) return;
    if (ended) return endAnimationHandler();
    if (shell.android) androidSoundAnticipationHandler();
}

void ClipPlayer::endAnimationHandler() {
    const auto tell = onEnd; // it may let go of this player
    tell();
}

void ClipPlayer::androidSoundAnticipationHandler() {
    androidPlayAnticipatedSound(clip->currentFrame() + androidFramesAnticipation);
}

void ClipPlayer::anmExitFrameHandler() {
    if (ended) return;
    const int frame = clip->currentFrame();
    // The end is checked first, so a rewind point on the last frame is not reported.
    if (frame >= clip->totalFrames()) {
        ended = true;
        clip->stop();
        onLastFrame();
    } else if (rewindFrame > 0 && frame >= rewindFrame) {
        // Zero marks the point as passed, so it is reported once.
        rewindFrame = 0;
        onRewindPoint();
    }
}

void ClipPlayer::androidPlayAnticipatedSound(int frame) {
    bool& soundsMayStart = shell.audioController.audioPlayCommandsEnabled;
    const int last = std::min(frame, clip->totalFrames() - 1);
    // In a clip of 10 frames, entering frame 3 runs the cues up to 7. From frame 5 on the limit is
    // 9, and cue 10 is left for its own time.
    while (anticipated < last) {
        ahead = soundsMayStart = true;
        clip->runCue(++anticipated);
        ahead = soundsMayStart = false;
    }
}
