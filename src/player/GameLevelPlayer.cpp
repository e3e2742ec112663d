#include "player/GameLevelPlayer.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "screen/BackKey.h"

#include <utility>

GameLevelPlayer::GameLevelPlayer(const GameShell& shell)
    : shell(shell)
    , board(std::make_shared<LevelBoard>(shell))
    , pauseLayer(std::make_shared<PauseLayer>(shell))
    , loader(shell) {
    add(board);
    board->buttons->onPause = [this] { pauseButtonHandler(); };
    board->buttons->onPlay = [this] {
        if (current) current->playArrangement();
    };
    board->buttons->onRewind = [this] {
        if (current) current->rewindClip();
    };
    pauseLayer->onResume = [this] { pauseMenuOnResume(); };
    pauseLayer->onResumeComplete = [this] { pauseMenuOnResumeComplete(); };
    pauseLayer->onRetry = [this] { pauseMenuOnRetry(); };
    pauseLayer->onRetryComplete = [this] { pauseMenuOnRetryComplete(); };
    pauseLayer->onMenu = [this] { pauseMenuOnMenu(); };
    listeners = {shown.listen([this] { appear(); }), hidden.listen([this] { vanish(); })};
}

void GameLevelPlayer::appear() {
    openToPointer(true);
    if (!shell.android) return;
    backKey = listenToBackKey(shell.stage,
                              [this] { paused() ? pauseLayer->resume() : pauseButtonHandler(); });
}

void GameLevelPlayer::vanish() {
    remove(*pauseLayer);
    shell.stage.registry.write("pausedSoundInGame", false);
    pauseLayer->loseFocus();
    backKey = nullptr;
}

void GameLevelPlayer::loadLevel(const Level& wanted, bool loadAndPlay) {
    level = wanted;
    loader.load(
        level,
        [this, loadAndPlay](std::shared_ptr<Package> package) {
            debugLog("levelLoadedHandler");
            if (!package->root()) return reportError();
            parseLevel(std::move(package));
            if (const auto report = onLevelLoaded) report();
            if (!loadAndPlay) return;
            startsWhenResumed = paused();
            if (!startsWhenResumed) play();
        },
        [this] { reportError(); });
}

void GameLevelPlayer::parseLevel(std::shared_ptr<Package> package) {
    debugLog("parseLevel()");
    next = std::make_unique<LevelRun>(level, std::move(package), shell, *board);
    debugLog("endParseLevel");
    next->onRewinding = [this](bool rewinding) { openToPointer(!rewinding); };
    next->onWon = [this](std::uint32_t levelLastState, std::uint32_t endGameState) {
        if (const auto report = onLevelGoOn) report(levelLastState, endGameState);
    };
}

void GameLevelPlayer::reportError() {
    debugLog("Error loading level");
    const auto report = onLevelError;
    if (!report) return;
    if (current) current->endTutorial();
    report(level.index);
}

void GameLevelPlayer::play() {
    // Reading the level ahead of time has failed, perhaps when nobody listened. This time it helps
    // or is reported.
    if (!next && !current) return loadLevel(level);
    if (next) {
        if (current) unloadLevel();
        current = std::move(next);
    }
    current->start();
    const std::string number = std::to_string(current->level.index + 1);
    shell.trackView("Game/Level" + std::string(number.size() < 2 ? "0" : "") + number + "_" +
                    current->level.codename);
}

void GameLevelPlayer::unloadLevel() {
    current = nullptr;
    shell.audioController.clearLevelSFXSounds();
    shell.audioController.fadeAndStopLevelMusic(0, 1);
}

void GameLevelPlayer::initializeLevel() {
    if (current) current->initializeLevel();
}

std::int32_t GameLevelPlayer::levelIndex() const {
    return current ? current->level.index : level.index;
}

std::string_view GameLevelPlayer::playMode() const {
    return current ? current->playMode() : std::string_view();
}

std::shared_ptr<const Clip> GameLevelPlayer::currentAnimation() const {
    return current ? current->currentAnimation() : nullptr;
}

void GameLevelPlayer::pauseButtonHandler() {
    putPauseMenu();
    shell.audioController.playSFXSound("gamePause");
}

void GameLevelPlayer::androidPause() {
    if (paused()) return;
    if (shell.darkOverlay) shell.darkOverlay->alpha = 1;
    putPauseMenu();
}

void GameLevelPlayer::putPauseMenu() {
    shell.audioController.pauseSoundPlaying();
    shell.stage.registry.write("pausedSoundInGame", true);
    add(pauseLayer);
    pauseLayer->open();
    if (current) current->pause();
    shell.trackEvent("pauseGame");
}

void GameLevelPlayer::pauseMenuOnResume() {
    shell.audioController.playSFXSound("gamePausedResume");
    shell.audioController.resumeSoundPaused();
    shell.stage.registry.write("pausedSoundInGame", false);
    if (!current) return;
    current->resumeTutorial();
    current->takeRemote();
}

void GameLevelPlayer::pauseMenuOnResumeComplete() {
    remove(*pauseLayer);
    shell.trackEvent("resumePausedGame");
    if (std::exchange(startsWhenResumed, false)) return play();
    if (current) current->resumeClip();
}

void GameLevelPlayer::pauseMenuOnRetry() {
    stopLevel();
    shell.audioController.playSFXSound("gamePausedResume");
    if (current) current->start();
}

void GameLevelPlayer::pauseMenuOnRetryComplete() {
    remove(*pauseLayer);
    shell.trackEvent("retryGame");
}

void GameLevelPlayer::pauseMenuOnMenu() {
    shell.siriController.view.reset();
    const auto report = onLevelExit;
    if (report) stopLevel();
    openToPointer(false);
    if (report) report(levelIndex());
    shell.audioController.playSFXSound("gamePausedMenu");
    shell.trackEvent("quitGameAndGoToMenu");
}

void GameLevelPlayer::stopLevel() {
    loader.cancel(); // no other level shall start in its place
    startsWhenResumed = false;
    if (current) current->stop();
    shell.audioController.stopAllPlayingMusicSounds();
    shell.audioController.stopAllPlayingSFXSounds();
    shell.stage.registry.write("pausedSoundInGame", false);
}
