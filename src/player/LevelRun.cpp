/*
 * Leads a level through its intro, the arranging of the slides and the clips that follow.
 * playButtonHandler picks a clip by the arrangement, startAnimation plays it, and endAnimation
 * sends it on to winPlay, failPlay or takeBackPlay. Apart from the last win, these ways lead back
 * to select mode. The steps share the mode, the attempt and the clip player, and a clip's outcome
 * arrives through the game controller's finalState.
 */
#include "player/LevelRun.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "utils/EndingStateManager.h"

LevelRun::LevelRun(const Level& level, std::shared_ptr<Package> levelPackage,
                   const GameShell& shell, LevelBoard& board, GameController& gameController)
    : level(level)
    , shell(shell)
    , board(board)
    , gameController(gameController)
    , package(std::move(levelPackage))
    , anmPrefix("Anm_" + level.codename + "_")
    , scene(package->root(), shell)
    , extra(level.extra, shell) {}

LevelRun::~LevelRun() {
    if (!board.containerLevel->holds(*scene.levelContent)) return; // it has never been shown
    stop();
    animationPlaying = nullptr;
    board.containerLevel->removeAll();
}

void LevelRun::playLevel() {
    startLevel();
    board.arrows->addSelectionArrows(scene);
    shell.audioController.setLevelCodename(level.codename);
    shell.audioController.addLevelMusic();
    playIntroAnimation();
}

void LevelRun::initializeLevel() {
    animationPlaying = nullptr;
    attempt = {};
    levelSlidesFirstPlay.clear();
    endGameState = 0;
    scene.reset();
    if (shell.tvOS)
        focus = std::make_unique<SlideFocus>(scene, *board.buttons->siriPlayView, shell);
    // The focus is made before it, because the tutorial is given its pointer, which is null
    // without a remote.
    tutorial = Tutorial::of(level.codename, scene, focus.get(), board, shell);
}

void LevelRun::restartLevel() {
    startLevel(false);
    setPlayMode(PLAY_MODE_SELECT);
}

void LevelRun::startLevel(bool initializing) {
    animationPlaying = nullptr;
    attempt = {};
    // A restart keeps the tutorial and goes back to the slides as the first play had them; before
    // any play that list is empty and arrange changes nothing.
    initializing ? initializeLevel() : scene.arrange(levelSlidesFirstPlay);
    showInitialState(1);
    scene.updateSlidesPositions(true);
    board.containerLevel->removeAll();
    board.containerLevel->add(scene.levelContent);
}

void LevelRun::stop() {
    tutorial = nullptr;
    if (animationPlaying) animationPlaying->halt();
    board.effects.stopShake();
    if (!rewinding) return;
    board.effects.stopRewind();
    setRewinding(false);
}

void LevelRun::setPlayMode(std::string_view newMode) {
    // Has to be set before takeRemote, which reads it.
    mode = newMode;
    const bool arranging = mode == PLAY_MODE_SELECT;
    shell.stage.frameRate = arranging ? 60 : 30;
    board.arrows->visible = arranging;
    board.buttons->setArranging(arranging);
    // Counts down: with 3 plays to win and the second one due, 3 - 2 + 1 shows frame 2.
    board.buttons->updatePlayButton(level.numPlays - attempt.currentPlay + 1);
    scene.setArranging(arranging);
    scene.showExtra(arranging && !extra.collected());
    if (focus) focus->setArranging(arranging);
    takeRemote();
    if (tutorial) arranging ? tutorial->begin(attempt.currentPlay) : tutorial->leaveOff();
}

void LevelRun::takeRemote() const {
    const bool arranging = focus && mode == PLAY_MODE_SELECT;
    shell.siriController.view = arranging ? focus->siriSelectView : board.buttons->siriPlayView;
}

void LevelRun::playIntroAnimation() {
    const std::string name = anmPrefix + "intro";
    const auto intro = shell.stage.classes.makeClip(name);
    // Without an intro the level can still be played, but its progress isn't saved, as only the
    // end of an intro does that.
    if (!intro) {
        debugLog("Error - intro animation not found '" + name + "'");
        return setPlayMode(PLAY_MODE_SELECT);
    }
    // introPlays() knows the intro by this name, so it is set before the clip starts.
    intro->name = "intro";
    startAnimation(intro);
    // Comes after startAnimation, which shows the button. With levelIntro at 4, the intro of level
    // 4 can be skipped but not that of level 5; an ending's can't be.
    board.buttons->showRewind(!levelIsEnding() && level.index <= shell.stateObject.levelIntro);
}

void LevelRun::saveStateAndSetEnding() {
    if (levelIsEnding())
        shell.endingsManager.setEnding(level.index - shell.numLevels,
                                       EndingStateManager::ENDING_VIEWED);
    else
        shell.saveState({.level = level.index, .levelIntro = level.index});
}

void LevelRun::playButtonHandler() {
    // Only the first play's arrangement is kept, since a failed play leads back there.
    if (attempt.currentPlay == 1) levelSlidesFirstPlay = scene.arrangement();
    if (tutorial) tutorial->playPressed();
    if (const auto clip = getAnimation(scene.play(attempt.currentInitialState)))
        startAnimation(clip);
    shell.audioController.playSFXSound("gamePlay");
}

std::shared_ptr<Clip> LevelRun::getAnimation(const Play& playAnm) const {
    std::string missing;
    for (const unsigned strictMode : Play::CLIP_STRICT_MODES) {
        const std::string name = anmPrefix + playAnm.toStringStrict(strictMode);
        // The first name that exists decides. If its clip can't be made, the later modes aren't
        // tried.
        if (shell.stage.classes.has(name)) {
            const auto clip = shell.stage.classes.makeClip(name);
            if (!clip) debugLog("Error - problem with animation '" + name + "'");
            return clip;
        }
        missing += (missing.empty() ? "'" : " | '") + name + "'";
    }
    debugLog("Error - animation not found " + missing);
    return nullptr;
}

void LevelRun::startAnimation(std::shared_ptr<Clip> anmClip) {
    setPlayMode(PLAY_MODE_PLAY);
    // Follows setPlayMode, which turns the button back to rewinding.
    board.buttons->showSkip(anmClip->label("rewind"));
    extra.hideIfCollected(*anmClip);

    animationPlaying =
        std::make_unique<ClipPlayer>(std::move(anmClip), board.containerLevel, shell);
    animationPlaying->onRewindPoint = [this] { board.buttons->showSkip(false); };
    animationPlaying->onLastFrame = [this] { board.buttons->showRewind(false); };
    animationPlaying->onEnd = [this] { endAnimation(true); };
    // A clip during which no final state is set ends below 0 and doesn't count as won.
    gameController.finalState = -1;
    animationPlaying->start();
}

void LevelRun::endAnimation(bool animationCompleted) {
    animationPlaying->halt();
    shell.audioController.stopAllPlayingSFXSounds();
    board.effects.stopShake();
    if (!animationCompleted) return takeBackPlay();

    // Asked before the outcome is handled, because winPlay lets go of the clip that introPlays
    // looks at.
    if (introPlays()) saveStateAndSetEnding();
    if (gameController.finalState >= 0)
        winPlay();
    else if (level.codename == "final")
        restartLevel(); // only here the tape isn't wound
    else
        failPlay();
}

void LevelRun::winPlay() {
    attempt.currentInitialState = gameController.finalState;
    // With numPlays 2, the first win raises currentPlay to 2 and the level goes on; the second
    // raises it to 3 and the level is won.
    if (++attempt.currentPlay > level.numPlays) {
        tutorial = nullptr;
        const auto tell = onWon; // it may let go of this level
        return tell(attempt.currentInitialState, endGameState);
    }
    attempt.animationsPlayedForRewind.push_back(animationPlaying->clip);
    animationPlaying = nullptr;
    setPlayMode(PLAY_MODE_SELECT);
}

void LevelRun::failPlay() {
    setRewinding(true);
    const auto beginAgain = [this] {
        setRewinding(false);
        restartLevel();
    };
    // If the third play fails after two wins, all three clips are wound back, the failed one added
    // last; with no win before, only the failed one is.
    if (attempt.animationsPlayedForRewind.empty())
        return board.effects.rewindAnimation(animationPlaying->clip, beginAgain);
    attempt.animationsPlayedForRewind.push_back(animationPlaying->clip);
    board.effects.rewindAnimations(board.containerLevel, attempt.animationsPlayedForRewind,
                                   beginAgain);
}

void LevelRun::rewindButtonHandler() {
    board.buttons->showRewind(false);
    endAnimation();
    shell.audioController.playSFXSound("gameRewind");
}

void LevelRun::takeBackPlay() {
    setRewinding(true);
    // Clip and intro are copied because animationPlaying is gone by the time they are used. The
    // attempt is left alone, so plays already won still count.
    const auto arrangeAgain = [this, clip = animationPlaying->clip, intro = introPlays()] {
        setRewinding(false);
        animationPlaying = nullptr;
        setPlayMode(PLAY_MODE_SELECT);
        // The music of a level is that of its intro's end.
        if (intro) clip->runCue(clip->totalFrames());
        if (tutorial) tutorial->rewound();
    };
    if (introPlays() && level.codename == "village")
        animationPlaying->clip->addMark("fastForwardWithCommands");
    board.effects.rewindAnimation(animationPlaying->clip, arrangeAgain);
}

void LevelRun::setRewinding(bool on) {
    rewinding = on;
    // The remote gets a view back from setPlayMode, which runs when either kind of rewind is over.
    if (on) shell.siriController.view.reset();
    onRewinding(on);
}

void LevelRun::pause() {
    if (animationPlaying) animationPlaying->pause();
    if (tutorial) tutorial->pause();
}

void LevelRun::resumeTutorial() {
    if (tutorial) tutorial->resume();
}

void LevelRun::resumeClip() {
    if (animationPlaying) animationPlaying->resume();
}

bool LevelRun::gameCommandsEnabled() const {
    return !rewinding && !(animationPlaying && animationPlaying->anticipating());
}

void LevelRun::showInitialState(std::uint32_t state) {
    scene.levelInitialStateClip->gotoAndStop(state);
}

void LevelRun::setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state) {
    scene.setSlideOptionState(slide, option, state);
}

void LevelRun::collectExtra() {
    if (animationPlaying) extra.collect(*animationPlaying->clip);
}
