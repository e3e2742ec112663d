#include "utils/LevelPlayerEffects.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "display/PlayheadRewindEffect.h"
#include "stage/Stage.h"

#include <cmath>
#include <utility>

namespace {

constexpr const char* rewindLoop = "rewindEffectLoop";
constexpr const char* fastForwardLoop = "fastForwardEffectLoop";

constexpr double shortestTape = 0.1; // in seconds
constexpr int tooSlow = 80;          // milliseconds for a step, even of the least effect

// A layer of intensity 1 is shaken this far, in its own units.
constexpr double shakeReach = 20;

int rewindPoint(const Clip& clip) {
    const Label* label = clip.label("rewind");
    return label ? label->frame : 1;
}

// A tape gathers speed: short ways are wound at 360 frames a second, long ones up to three times as
// fast.
double rewindDuration(int frames) {
    constexpr double slowest = 360, fastest = 1080;
    constexpr double gathersFrom = 0.667, until = 3.333; // seconds at the slowest speed
    const double seconds = frames / slowest;
    if (seconds < gathersFrom) return seconds;
    const double gathered = std::min(1.0, (seconds - gathersFrom) / (until - gathersFrom));
    return frames / (slowest + (fastest - slowest) * gathered);
}

} // namespace

LevelPlayerEffects::LevelPlayerEffects(Stage& stage, NodeRef shakeContent,
                                       std::shared_ptr<Clip> anmRewindEffect,
                                       AudioController* audioController, std::uint32_t seed)
    : stage(stage)
    , anmRewindEffect(std::move(anmRewindEffect))
    , audio(audioController)
    , random(seed)
    , shaking(stage.tweens, std::move(shakeContent), random) {}

LevelPlayerEffects::~LevelPlayerEffects() {
    if (tape && tape->tween) tape->tween->kill();
    if (torn) torn->leave();
}

void LevelPlayerEffects::initPlayheadRewindEffect(const NodeRef& source, double scaleFactor,
                                                  Rect sourceRectangle, double bandHeight,
                                                  double bandDistance) {
    if (!source->parent()) {
        debugLog("¡Advertencia! Es necesario que el origen de 'PlayheadRewindEffect' disponga de "
                 "'parent'");
        return;
    }
    const PlayheadRewindEffect::Settings settings{scaleFactor, sourceRectangle, bandHeight,
                                                  bandDistance};
    torn = std::make_shared<PlayheadRewindEffect>(source, settings, random);
    source->parent()->add(torn);
}

void LevelPlayerEffects::rewindAnimation(std::shared_ptr<Clip> clip, std::function<void()> callback,
                                         bool fastForwardWithCommands) {
    const double seconds = rewindDuration(std::abs(clip->currentFrame() - rewindPoint(*clip)));
    wind({.clip = std::move(clip),
          .seconds = seconds,
          .callback = std::move(callback),
          .runsPassedCues = fastForwardWithCommands});
}

void LevelPlayerEffects::rewindAnimations(NodeRef container,
                                          std::vector<std::shared_ptr<Clip>> clips,
                                          std::function<void()> callback) {
    int frames = 0;
    for (const auto& clip : clips) frames += clip->currentFrame();
    if (audio) audio->playSFXSound(rewindLoop, true);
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
    if (!container->holds(*clip)) container->add(clip);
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
    if (tape && tape->tween) tape->tween->kill();
    tape = std::make_unique<Tape>(std::move(next));
    tape->frame = tape->clip->currentFrame();
    tape->destination = rewindPoint(*tape->clip);
    tape->backwards = tape->frame >= tape->destination;
    if (audio) prepareSound();

    std::uniform_int_distribution anyFrame(1, anmRewindEffect->totalFrames());
    anmRewindEffect->gotoAndPlay(anyFrame(random));
    if (const auto sign = anmRewindEffect->child<Clip>("sign"))
        sign->gotoAndStop(tape->backwards ? "rewind" : "skip");
    tape->clip->parent()->add(anmRewindEffect);
    if (profile != Profile::Medium && profile != Profile::High) anmRewindEffect->visible = true;
    if (torn) {
        torn->clear();
        torn->backwards = tape->backwards;
    }
    tape->start = tape->clip->frameEntered.listen([this] { start(); });
}

void LevelPlayerEffects::prepareSound() {
    audio->audioPlayCommandsEnabled = false;
    if (profile > Profile::Worst) {
        if (tape->backwards)
            audio->prepareRewindMusicPlayingLimitedOrPauseInstead(1);
        else
            audio->prepareFastForwardMusicPlayingLimitedOrPauseInstead(1);
    }
    const char* loop = tape->backwards ? rewindLoop : fastForwardLoop;
    const SoundElement* sounding = audio->getSFXSound(loop);
    if (!sounding || !sounding->playing()) audio->playSFXSound(loop, true);
}

void LevelPlayerEffects::start() {
    tape->start.reset();
    if (audio) {
        if (profile == Profile::Worst)
            audio->pauseMusicPlaying();
        else if (tape->backwards)
            audio->rewindOnlyPreparedMusicPlaying();
        else
            audio->fastForwardOnlyPreparedMusicPlaying();
    }
    tape->lastStep = stage.now();
    tape->tween = stage.tweens.move(
        property(tape->frame), tape->destination, tape->seconds,
        {.ease = linear, .onUpdate = [this] { step(); }, .onComplete = [this] { finish(); }});
}

void LevelPlayerEffects::step() {
    const bool odd = std::exchange(tape->odd, !tape->odd);
    switch (profile) {
    case Profile::Best:
        moveClip();
        tear();
        break;
    case Profile::High:
        moveClip();
        if (odd) tear();
        anmRewindEffect->visible = !odd;
        break;
    case Profile::Medium:
        odd ? tear() : moveClip();
        anmRewindEffect->visible = odd;
        break;
    case Profile::Low:
    case Profile::Worst:
        if (odd) moveClip();
    }
    measure();
}

void LevelPlayerEffects::moveClip() {
    const int reached = nearest(tape->frame);
    Clip& clip = *tape->clip;
    // Frame by frame, as a cue may speak of what only its own frame holds.
    if (tape->runsPassedCues)
        for (int passed = clip.currentFrame() + 1; passed < reached; ++passed)
            clip.gotoAndStop(passed);
    clip.gotoAndStop(reached);
}

void LevelPlayerEffects::tear() {
    if (torn) torn->tick();
}

// The time that the latest steps took decides how much the next ones do.
void LevelPlayerEffects::measure() {
    tape->measured += stage.now() - std::exchange(tape->lastStep, stage.now());
    const int window = profile == Profile::Best ? 3 : 4;
    if (++tape->steps < window) return;
    const int milliseconds = static_cast<int>(1000 * tape->measured / window);
    tape->steps = 0;
    tape->measured = 0;

    const Profile before = std::exchange(profile, profileAfter(profile, milliseconds));
    if (profile == Profile::Worst && milliseconds > tooSlow) return finish();
    if (profile == before) return;
    if (profile == Profile::Best || profile == Profile::Low) anmRewindEffect->visible = true;
    if (profile == Profile::Low && torn) torn->clear();
}

LevelPlayerEffects::Profile LevelPlayerEffects::profileAfter(Profile profile, int milliseconds) {
    switch (profile) {
    case Profile::Best:
        return milliseconds > 40 ? Profile::High : profile;
    case Profile::High:
        return milliseconds > 50 ? Profile::Medium : milliseconds <= 33 ? Profile::Best : profile;
    case Profile::Medium:
        return milliseconds > 66 ? Profile::Low : milliseconds <= 33 ? Profile::High : profile;
    case Profile::Low:
    case Profile::Worst:
        if (milliseconds > tooSlow) return Profile::Worst;
        if (milliseconds <= 33) return Profile::Medium;
        return milliseconds <= 50 ? Profile::Low : profile;
    }
    return profile;
}

void LevelPlayerEffects::finish() {
    if (tape->runsPassedCues) moveClip();
    const bool noiseGoesOn = tape->oneOfSeveral;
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
    if (tape->tween) tape->tween->kill();
    tape.reset();
    anmRewindEffect->stop();
    anmRewindEffect->leave();
    if (torn) torn->clear();
    if (!audio) return;
    audio->audioPlayCommandsEnabled = true;
    audio->resumeMusicPlaying();
}

void LevelPlayerEffects::stopLoops() {
    if (!audio) return;
    audio->stopSFXSound(rewindLoop);
    audio->stopSFXSound(fastForwardLoop);
}

void LevelPlayerEffects::shake(double duration, double intensityX, double intensityY) {
    if (std::isnan(intensityY)) intensityY = intensityX;
    shaking.start(duration / 2, shakeReach * intensityX, shakeReach * intensityY);
}

void LevelPlayerEffects::stopShake() {
    shaking.stop();
}
