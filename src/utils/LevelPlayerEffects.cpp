/*
 * Winds a clip to its rewind point under an overlay, and shakes a layer. wind() fills the one Tape
 * there is, prepares the sound and waits for the clip to enter a frame; start() then lets a tween
 * move tape->frame, and its updates go through step() and measure(). finish() ends a tape with its
 * callback, stopRewind() without, both by way of letGo(), which resumes the music. updateProfile
 * outlives the tape, so the next one starts with what the last one settled on. Several clips make
 * a chain, in which each callback takes its clip out and winds the next.
 */
#include "utils/LevelPlayerEffects.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "display/PlayheadRewindEffect.h"
#include "stage/Stage.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr const char* rewindLoop = "rewindEffectLoop";
constexpr const char* fastForwardLoop = "fastForwardEffectLoop";

// At the slowest speed 36 frames take 36 / (30 * 12) = 0.1 seconds, so without a given duration a
// way of 36 frames is skipped and one of 37 is wound.
constexpr double shortestTape = 0.1; // in seconds

// Milliseconds for a step: what a frame may take, and what is too long even for the least effect.
constexpr int inTime = 33, tooSlow = 80;

// A layer of intensity 1 is shaken this far, in its own units.
constexpr double shakeBaseIntensity = 20;

int rewindPoint(const Clip& clip) {
    const Label* label = clip.label("rewind");
    return label ? label->frame : 1;
}

// A tape gathers speed. A short way is wound by so many frames in a thirtieth of a second, a long
// one up to three times as fast; the limits are the seconds that the way takes at the slowest.
constexpr double rewindMinDistFrames = 12, rewindMaxDistFrames = 36;
constexpr double rewindDifDistFrames = rewindMaxDistFrames - rewindMinDistFrames;
constexpr double rewindLowLim = 0.667, rewindHiLim = 3.333;
constexpr double rewindChgLim = rewindHiLim - rewindLowLim;

// Up to 240 frames go at 12 and take at most 0.667 seconds, 720 go at 24 and take 1, and from 1200
// on the clamp holds the speed at 36, which makes 1.11 seconds for 1200.
double rewindDuration(int frames) {
    const double atSlowest = frames / (30 * rewindMinDistFrames);
    const double gathered = std::clamp((atSlowest - rewindLowLim) / rewindChgLim, 0., 1.);
    return frames / (30 * (rewindMinDistFrames + rewindDifDistFrames * gathered));
}

} // namespace

// The shaking draws from the same generator as the tape, by reference, so one seed settles both.
LevelPlayerEffects::LevelPlayerEffects(Stage& stage, NodeRef shakeContent,
                                       std::shared_ptr<Clip> anmRewindEffect,
                                       AudioController* audioController, std::uint32_t seed)
    : shakeContent(std::move(shakeContent))
    , anmRewindEffect(std::move(anmRewindEffect))
    , audioController(audioController)
    , stage(stage)
    , random(seed)
    , shaking(stage.tweens, random) {}

LevelPlayerEffects::~LevelPlayerEffects() {
    // The tween's callbacks hold this object, so the tween must end with it.
    if (tape && tape->rewindTween) tape->rewindTween->kill();
    if (rewindPlayheadEffect) rewindPlayheadEffect->leave();
}

std::shared_ptr<PlayheadRewindEffect>
LevelPlayerEffects::initPlayheadRewindEffect(const NodeRef& source, double scaleFactor,
                                             Rect sourceRect, double bandHeight,
                                             double bandDistance) {
    // The caller then gets the effect of an earlier call, or null when there was none.
    if (!source->parent()) {
        debugLog("¡Advertencia! Es necesario que el origen de 'PlayheadRewindEffect' disponga de "
                 "'parent'");
        return rewindPlayheadEffect;
    }
    rewindPlayheadEffect = std::make_shared<PlayheadRewindEffect>(
        source, scaleFactor, sourceRect, bandHeight, bandDistance, random());
    source->parent()->add(rewindPlayheadEffect);
    return rewindPlayheadEffect;
}

void LevelPlayerEffects::rewindAnimation(std::shared_ptr<Clip> clip, std::function<void()> callback,
                                         double duration) {
    // Only NaN counts as not given: a duration of 0 is taken as it is and skips the winding.
    if (std::isnan(duration))
        duration = rewindDuration(std::abs(clip->currentFrame() - rewindPoint(*clip)));
    wind({.clip = std::move(clip), .seconds = duration, .callback = std::move(callback)});
}

void LevelPlayerEffects::rewindAnimations(NodeRef container,
                                          std::vector<std::shared_ptr<Clip>> clips,
                                          std::function<void()> callback) {
    // All clips share one pace. With clips at frames 100 and 140, the 240 frames take 0.667
    // seconds, of which the second clip, wound first, gets 140 / 240, or 0.389. An empty list
    // divides by zero here, but windLast() returns before it uses the result.
    int frames = 0;
    for (const auto& clip : clips) frames += clip->currentFrame();
    // The loop begins before the first tape; prepareSound() finds it sounding and doesn't start it
    // again.
    if (audioController) audioController->playSFXSound(rewindLoop, true);
    windLast(std::move(container), std::move(clips), rewindDuration(frames) / frames,
             std::move(callback));
}

void LevelPlayerEffects::windLast(NodeRef container, std::vector<std::shared_ptr<Clip>> clips,
                                  double secondsPerFrame, std::function<void()> callback) {
    if (clips.empty()) {
        stopLoops();
        if (callback) callback();
        return;
    }
    const std::shared_ptr<Clip> clip = clips.back();
    clips.pop_back();
    // wind() puts the overlay into the clip's parent, so the clip needs one by then.
    if (!container->holds(*clip)) container->add(clip);
    // The clips still to come live only in this closure, copied after pop_back() has taken the
    // present one off. Whoever drops the callback drops the rest of the chain.
    const auto next = [=, this] {
        container->remove(*clip);
        windLast(container, clips, secondsPerFrame, callback);
    };
    wind({.clip = clip,
          .seconds = clip->currentFrame() * secondsPerFrame,
          .callback = next,
          .oneOfSeveral = true});
}

void LevelPlayerEffects::wind(Tape next) {
    if (next.seconds <= shortestTape) {
        if (next.callback) next.callback();
        return;
    }
    // The tween writes into the old Tape, so it has to end before that is freed. The old callback
    // is not called.
    if (tape && tape->rewindTween) tape->rewindTween->kill();
    tape = std::make_unique<Tape>(std::move(next));
    tape->frame = tape->clip->currentFrame();
    tape->destination = rewindPoint(*tape->clip);
    tape->backwards = tape->frame >= tape->destination;
    tape->runsPassedCues = !tape->backwards && tape->clip->hasMark("fastForwardWithCommands");
    if (audioController) prepareSound();

    // Frames count from 1. A random one keeps the overlay from looking the same at each start.
    std::uniform_int_distribution anyFrame(1, anmRewindEffect->totalFrames());
    anmRewindEffect->gotoAndPlay(anyFrame(random));
    if (const auto sign = anmRewindEffect->child<Clip>("sign"))
        sign->gotoAndStop(tape->backwards ? "rewind" : "skip");
    tape->clip->parent()->add(anmRewindEffect);
    // The two profiles left out here switch the overlay at each step. The others don't touch it,
    // so what an earlier tape left hidden must be shown again.
    if (updateProfile != UPDATE_PROFILE_MEDIUM && updateProfile != UPDATE_PROFILE_HIGH)
        anmRewindEffect->visible = true;
    if (rewindPlayheadEffect) {
        rewindPlayheadEffect->modeFF = tape->backwards;
        rewindPlayheadEffect->prepare();
        rewindPlayheadEffect->addBands();
    }
    tape->start = tape->clip->frameEntered.listen([this] { start(); });
}

void LevelPlayerEffects::prepareSound() {
    audioController->audioPlayCommandsEnabled = false;
    // Nothing is prepared at the worst profile, because start() pauses the music there. Both see
    // the same profile, as only steps change it.
    if (updateProfile > UPDATE_PROFILE_WORST) {
        if (tape->backwards)
            audioController->prepareRewindMusicPlayingLimitedOrPauseInstead(1);
        else
            audioController->prepareFastForwardMusicPlayingLimitedOrPauseInstead(1);
    }
    const char* loop = tape->backwards ? rewindLoop : fastForwardLoop;
    const SoundElement* sounding = audioController->getSFXSound(loop);
    if (!sounding || !sounding->playing()) audioController->playSFXSound(loop, true);
}

void LevelPlayerEffects::start() {
    // One event is enough: a second would set another tween on the same frame.
    tape->start.reset();
    if (audioController) {
        if (updateProfile == UPDATE_PROFILE_WORST)
            audioController->pauseMusicPlaying();
        else if (tape->backwards)
            audioController->rewindOnlyPreparedMusicPlaying();
        else
            audioController->fastForwardOnlyPreparedMusicPlaying();
    }
    // The first measurement counts from here, not from the time the tape spent waiting.
    tape->lastStep = stage.realTime();
    tape->rewindTween = stage.tweens.move(
        property(tape->frame), tape->destination, tape->seconds,
        {.ease = linear, .onUpdate = [this] { step(); }, .onComplete = [this] { finish(); }});
}

void LevelPlayerEffects::step() {
    if (stage.realTime() == tape->lastStep) return; // one for each picture that is shown
    // The first step is an even one. HIGH moves the clip at each step and tears at odd ones;
    // MEDIUM moves at even and tears at odd ones; LOW and WORST do nothing until the second step.
    const bool odd = std::exchange(tape->odd, !tape->odd);
    switch (updateProfile) {
    case UPDATE_PROFILE_BEST:
        moveClip();
        tear();
        break;
    case UPDATE_PROFILE_HIGH:
        moveClip();
        if (odd) tear();
        anmRewindEffect->visible = !odd;
        break;
    case UPDATE_PROFILE_MEDIUM:
        odd ? tear() : moveClip();
        anmRewindEffect->visible = odd;
        break;
    case UPDATE_PROFILE_LOW:
    case UPDATE_PROFILE_WORST:
        if (odd) moveClip();
    }
    // This comes last, as it may finish the tape and leave the pointer null.
    measure();
}

void LevelPlayerEffects::moveClip() {
    // When a clip at 10 has to reach 14 and runs its cues, it stops at 11, 12 and 13 first;
    // otherwise it jumps to 14.
    const int reached = nearest(tape->frame);
    Clip& clip = *tape->clip;
    // Frame by frame, as a cue may speak of what only its own frame holds.
    if (tape->runsPassedCues)
        for (int passed = clip.currentFrame() + 1; passed < reached; ++passed)
            clip.gotoAndStop(passed);
    clip.gotoAndStop(reached);
}

void LevelPlayerEffects::tear() {
    if (rewindPlayheadEffect) rewindPlayheadEffect->tick();
}

void LevelPlayerEffects::hideBands() {
    if (rewindPlayheadEffect) rewindPlayheadEffect->hideBands();
}

// The time that the latest steps took decides how much the next ones do.
void LevelPlayerEffects::measure() {
    tape->measured += stage.realTime() - std::exchange(tape->lastStep, stage.realTime());
    const int window = updateProfile == UPDATE_PROFILE_BEST ? 3 : 4;
    if (++tape->steps < window) return;
    // Three steps of 0.135 seconds in all give 45, which takes BEST down to HIGH. The same average
    // over four steps leaves HIGH as it is.
    const int milliseconds = static_cast<int>(1000 * tape->measured / window);
    tape->steps = 0;
    tape->measured = 0;

    const UpdateProfile before =
        std::exchange(updateProfile, profileAfter(updateProfile, milliseconds));
    // LOW falls to WORST only above 80, so the tape that causes the fall ends here at once, and
    // the next one begins at WORST. The tape is gone afterwards, hence the return.
    if (updateProfile == UPDATE_PROFILE_WORST && milliseconds > tooSlow) return finish();
    if (updateProfile == before) return;
    // These profiles no longer switch the overlay, which the last step may have hidden.
    if (updateProfile == UPDATE_PROFILE_BEST || updateProfile == UPDATE_PROFILE_LOW)
        anmRewindEffect->visible = true;
    // Bands that get no more ticks would stand still over the picture.
    if (updateProfile == UPDATE_PROFILE_LOW) hideBands();
}

// Climbing asks for less time than falling does, so that the profile doesn't swing to and fro: at
// 36 both BEST and HIGH stay what they are.
LevelPlayerEffects::UpdateProfile LevelPlayerEffects::profileAfter(UpdateProfile profile,
                                                                   int milliseconds) {
    switch (profile) {
    case UPDATE_PROFILE_BEST:
        return milliseconds > 40 ? UPDATE_PROFILE_HIGH : profile;
    case UPDATE_PROFILE_HIGH:
        if (milliseconds <= inTime) return UPDATE_PROFILE_BEST;
        return milliseconds > 50 ? UPDATE_PROFILE_MEDIUM : profile;
    case UPDATE_PROFILE_MEDIUM:
        if (milliseconds <= inTime) return UPDATE_PROFILE_HIGH;
        return milliseconds > 66 ? UPDATE_PROFILE_LOW : profile;
    case UPDATE_PROFILE_LOW:
    case UPDATE_PROFILE_WORST:
        if (milliseconds > tooSlow) return UPDATE_PROFILE_WORST;
        if (milliseconds <= inTime) return UPDATE_PROFILE_MEDIUM;
        // At 45 WORST rises to LOW, while at 60 either of the two stays.
        return milliseconds <= 50 ? UPDATE_PROFILE_LOW : profile;
    }
    return profile;
}

void LevelPlayerEffects::finish() {
    // The last step may have left the clip behind tape->frame, and the cues in between must still
    // run.
    if (tape->runsPassedCues) moveClip();
    const bool noiseGoesOn = tape->oneOfSeveral;
    // letGo() destroys the tape, so the callback is taken out first. It runs last, because it may
    // wind the next clip and so make a new tape.
    const auto callback = std::move(tape->callback);
    letGo();
    if (!noiseGoesOn) stopLoops();
    if (callback) callback();
}

void LevelPlayerEffects::stopRewind() {
    if (!tape) return;
    letGo();
    stopLoops();
}

void LevelPlayerEffects::letGo() {
    // Needs a tape, which the callers make sure of. One that was still waiting for its frame has
    // no tween yet.
    if (tape->rewindTween) tape->rewindTween->kill();
    tape.reset();
    anmRewindEffect->stop();
    anmRewindEffect->leave();
    if (rewindPlayheadEffect) rewindPlayheadEffect->clear();
    if (!audioController) return;
    audioController->audioPlayCommandsEnabled = true;
    audioController->resumeMusicPlaying();
}

void LevelPlayerEffects::stopLoops() {
    if (!audioController) return;
    audioController->stopSFXSound(rewindLoop);
    audioController->stopSFXSound(fastForwardLoop);
}

void LevelPlayerEffects::shake(double duration, double intensityX, double intensityY) {
    // shake(1) thus lasts half a second and reaches 20 * 0.5 = 10 units both ways.
    if (std::isnan(intensityY)) intensityY = intensityX;
    shaking.start(shakeContent, duration / 2, shakeBaseIntensity * intensityX,
                  shakeBaseIntensity * intensityY);
}

void LevelPlayerEffects::stopShake() {
    shaking.stop();
}
