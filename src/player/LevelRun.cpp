#include "player/LevelRun.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "game/Game.h"
#include "utils/EndingStateManager.h"

LevelRun::LevelRun(const Level& level, std::shared_ptr<Package> levelPackage,
                   const GameShell& shell, LevelBoard& board)
    : level(level)
    , shell(shell)
    , board(board)
    , package(std::move(levelPackage))
    , anmPrefix("Anm_" + level.codename + "_")
    , scene(package->root(), shell)
    , extra(level.extra, shell) {
    obeyClips();
}

LevelRun::~LevelRun() {
    if (Game::controller != &gameController) return;
    Game::controller = nullptr;
    stop();
    playing = nullptr;
    board.containerLevel->removeAll();
}

void LevelRun::start() {
    Game::controller = &gameController;
    initializeLevel();
    showBeginning();
    board.arrows->mark(scene);
    shell.audioController.setLevelCodename(level.codename);
    shell.audioController.addLevelMusic();
    playIntroAnimation();
}

void LevelRun::initializeLevel() {
    playing = nullptr;
    attempt = {};
    firstPlay.clear();
    endGameState = 0;
    scene.reset();
    if (shell.tvOS) focus = std::make_unique<SlideFocus>(scene, *board.buttons->siriView, shell);
    tutorial = Tutorial::of(level.codename, scene, focus.get(), board, shell);
}

void LevelRun::restartLevel() {
    playing = nullptr;
    attempt = {};
    scene.arrange(firstPlay);
    showBeginning();
    setPlayMode(PLAY_MODE_SELECT);
}

void LevelRun::showBeginning() {
    scene.initialState->gotoAndStop(1);
    scene.updateSlidesPositions(true);
    board.containerLevel->removeAll();
    board.containerLevel->add(scene.root);
}

void LevelRun::stop() {
    tutorial = nullptr;
    if (playing) playing->halt();
    board.effects.stopShake();
    if (!rewinding) return;
    board.effects.stopRewind();
    setRewinding(false);
}

void LevelRun::setPlayMode(std::string_view newMode) {
    mode = newMode;
    const bool arranging = mode == PLAY_MODE_SELECT;
    shell.stage.frameRate = arranging ? 60 : 30;
    board.arrows->visible = arranging;
    board.buttons->setArranging(arranging);
    board.buttons->showPlaysLeft(level.numPlays - attempt.currentPlay + 1);
    scene.setArranging(arranging);
    scene.showExtra(arranging && !extra.collected());
    if (focus) focus->setArranging(arranging);
    takeRemote();
    if (tutorial) arranging ? tutorial->begin(attempt.currentPlay) : tutorial->leaveOff();
}

void LevelRun::takeRemote() const {
    const bool arranging = focus && mode == PLAY_MODE_SELECT;
    shell.siriController.view = arranging ? focus->siriView : board.buttons->siriView;
}

void LevelRun::playIntroAnimation() {
    const std::string name = anmPrefix + "intro";
    const auto intro = shell.stage.classes.makeClip(name);
    if (!intro) {
        debugLog("Error - intro animation not found '" + name + "'");
        return setPlayMode(PLAY_MODE_SELECT);
    }
    intro->name = "intro";
    startAnimation(intro);
    board.buttons->showRewind(!isEnding() && level.index <= shell.stateObject.levelIntro);
}

void LevelRun::saveStateAndSetEnding() {
    if (isEnding())
        shell.endingsManager.setEnding(level.index - shell.numLevels,
                                       EndingStateManager::ENDING_VIEWED);
    else
        shell.saveState({.level = level.index, .levelIntro = level.index});
}

void LevelRun::playArrangement() {
    if (attempt.currentPlay == 1) firstPlay = scene.arrangement();
    if (tutorial) tutorial->playPressed();
    if (const auto clip = getAnimation(scene.play(attempt.currentInitialState)))
        startAnimation(clip);
    shell.audioController.playSFXSound("gamePlay");
}

std::shared_ptr<Clip> LevelRun::getAnimation(const Play& play) const {
    std::string missing;
    for (const unsigned strictMode : Play::CLIP_STRICT_MODES) {
        const std::string name = anmPrefix + play.toStringStrict(strictMode);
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

void LevelRun::startAnimation(std::shared_ptr<Clip> clip) {
    setPlayMode(PLAY_MODE_PLAY);
    board.buttons->showSkip(clip->label("rewind"));
    extra.hideIfCollected(*clip);

    playing = std::make_unique<ClipPlayer>(std::move(clip), board.containerLevel, shell);
    playing->onRewindPoint = [this] { board.buttons->showSkip(false); };
    playing->onLastFrame = [this] { board.buttons->showRewind(false); };
    playing->onEnd = [this] { endAnimation(); };
    gameController.finalState = -1;
    playing->start();
}

void LevelRun::haltAnimation() {
    playing->halt();
    shell.audioController.stopAllPlayingSFXSounds();
    board.effects.stopShake();
}

void LevelRun::endAnimation() {
    haltAnimation();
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
    if (++attempt.currentPlay > level.numPlays) {
        tutorial = nullptr;
        const auto tell = onWon; // it may let go of this level
        return tell(attempt.currentInitialState, endGameState);
    }
    attempt.wonClips.push_back(playing->clip);
    playing = nullptr;
    setPlayMode(PLAY_MODE_SELECT);
}

void LevelRun::failPlay() {
    setRewinding(true);
    const auto beginAgain = [this] {
        setRewinding(false);
        restartLevel();
    };
    if (attempt.wonClips.empty()) return board.effects.rewindAnimation(playing->clip, beginAgain);
    attempt.wonClips.push_back(playing->clip);
    playing = nullptr;
    board.effects.rewindAnimations(board.containerLevel, attempt.wonClips, beginAgain);
}

void LevelRun::rewindClip() {
    board.buttons->showRewind(false);
    haltAnimation();
    setRewinding(true);
    const auto arrangeAgain = [this, clip = playing->clip, intro = introPlays()] {
        setRewinding(false);
        playing = nullptr;
        setPlayMode(PLAY_MODE_SELECT);
        // The music of a level is that of its intro's end.
        if (intro) clip->runCue(clip->totalFrames());
        if (tutorial) tutorial->rewound();
    };
    const bool withCommands = introPlays() && level.codename == "village";
    board.effects.rewindAnimation(playing->clip, arrangeAgain, withCommands);
    shell.audioController.playSFXSound("gameRewind");
}

void LevelRun::setRewinding(bool on) {
    rewinding = on;
    if (on) shell.siriController.view.reset();
    onRewinding(on);
}

void LevelRun::pause() {
    if (playing) playing->pause();
    if (tutorial) tutorial->pause();
}

void LevelRun::resumeTutorial() {
    if (tutorial) tutorial->resume();
}

void LevelRun::resumeClip() {
    if (playing) playing->resume();
}

void LevelRun::obeyClips() {
    // Only a clip that plays in its own time can change the level.
    const auto obeyed = [this](auto carryOut) {
        return [this, carryOut](auto... wish) {
            if (!rewinding && !(playing && playing->anticipating())) carryOut(wish...);
        };
    };
    gameController.goOnCallback = obeyed([this](std::uint32_t state) {
        if (state > 0) scene.initialState->gotoAndStop(state);
    });
    gameController.endGameCallback = obeyed([this](std::uint32_t state) {
        if (state > 0) endGameState = state;
    });
    gameController.setSlideOptionStateCallback =
        obeyed([this](std::uint32_t slide, std::uint32_t option, std::uint32_t state) {
            scene.setSlideOptionState(slide, option, state);
        });
    gameController.collectExtraCallback = obeyed([this] {
        if (playing) extra.collect(*playing->clip);
    });
    gameController.shakeCallback =
        obeyed([this](double seconds, double intensityX, double intensityY) {
            board.effects.shake(seconds, intensityX, intensityY);
        });
    gameController.achievementCallback =
        obeyed([this](const std::string& key) { shell.unlockAchievement(key); });
}
