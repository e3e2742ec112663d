/*
 * A level passes through two places: loading puts it into `next`, and play() moves it to
 * `current`, which the buttons, the pause menu and the clips' commands then act on. Those commands
 * arrive through the Game's controller, which the constructor points at this player. No flag tells
 * that the game is paused; it is so as long as the pause layer is a child of this screen. Resuming
 * and retrying report twice, when the player chooses and when the layer has closed, and the work
 * is split between the two.
 */
#include "player/GameLevelPlayer.h"

#include "audio/AudioController.h"
#include "device/Log.h"
#include "game/Game.h"
#include "screen/BackKey.h"
#include "screen/SoundSwitch.h"

#include <utility>

GameLevelPlayer::GameLevelPlayer(const GameShell& shell)
    : pauseLayer(std::make_shared<PauseLayer>(shell))
    , shell(shell)
    , board(std::make_shared<LevelBoard>(shell))
    , loader(shell) {
    add(board);
    board->buttons->onPause = [this] { pauseButtonHandler(); };
    // The run is looked up at each press, for play() puts another one in its place and
    // unloadLevel() leaves none.
    board->buttons->onPlay = [this] {
        if (current) current->playButtonHandler();
    };
    board->buttons->onRewind = [this] {
        if (current) current->rewindButtonHandler();
    };
    controlGame();
    setUpPauseLayer();
    listeners = {shown.listen([this] { appear(); }), hidden.listen([this] { vanish(); })};
}

GameLevelPlayer::~GameLevelPlayer() {
    // Another player may have put its own controller there in the meantime, and that one has to
    // stay.
    if (Game::controller == &gameController) Game::controller = nullptr;
}

void GameLevelPlayer::controlGame() {
    const auto own = [this](auto method) { return std::bind_front(method, this); };
    gameController.goOnCallback = own(&GameLevelPlayer::game_goOn);
    gameController.endGameCallback = own(&GameLevelPlayer::game_end);
    gameController.setSlideOptionStateCallback = own(&GameLevelPlayer::game_setSlideOptionState);
    gameController.collectExtraCallback = own(&GameLevelPlayer::game_collectExtra);
    gameController.shakeCallback = own(&GameLevelPlayer::game_shake);
    gameController.achievementCallback = own(&GameLevelPlayer::game_achievement);
    Game::controller = &gameController;
}

void GameLevelPlayer::setUpPauseLayer() {
    pauseLayer->baseWidth = shell.baseWidth;
    pauseLayer->darkOverlay = shell.darkOverlay;
    pauseLayer->onResume = [this] { pauseMenuOnResume(); };
    pauseLayer->onResumeComplete = [this] { pauseMenuOnResumeComplete(); };
    pauseLayer->onRetry = [this] { pauseMenuOnRetry(); };
    pauseLayer->onRetryComplete = [this] { pauseMenuOnRetryComplete(); };
    pauseLayer->onMenu = [this] { pauseMenuOnMenu(); };
    pauseLayer->onMusic = [this](const auto& button) { pauseMenuOnMusic(button); };
    pauseLayer->onSFX = [this](const auto& button) { pauseMenuOnSFX(button); };
}

void GameLevelPlayer::appear() {
    openToPointer(true);
    if (shell.android) backKey = listenToBackKey(shell.stage, [this] { androidKeyHandler(); });
}

void GameLevelPlayer::vanish() {
    // The screen can be left while the game is paused. Without this, paused() would still be true
    // when it is shown again.
    quitPauseMenu();
    shell.stage.registry.write("pausedSoundInGame", false);
    pauseLayer->loseFocus();
    backKey = nullptr;
}

void GameLevelPlayer::loadLevel(const Level& wanted, bool loadAndPlay) {
    // This changes at once, before anything is loaded, so that play() can ask for the same level
    // again after a failure and reportError() can name it. What is shown stays in `current`.
    level = wanted;
    loader.load(
        level,
        [this, loadAndPlay](std::shared_ptr<Package> package) {
            levelLoadedHandler(std::move(package), loadAndPlay);
        },
        [this] { reportError(); });
}

void GameLevelPlayer::levelLoadedHandler(std::shared_ptr<Package> package, bool loadAndPlay) {
    debugLog("levelLoadedHandler");
    // A package without a root counts as a failed load. It is turned away before `next` is
    // touched, so a level read earlier is kept.
    if (!package->root()) return reportError();
    parseLevel(std::move(package));
    if (const auto report = onLevelLoaded) report();
    if (!loadAndPlay) return;
    // A level that comes in under the pause layer waits in `next` until
    // pauseMenuOnResumeComplete() starts it.
    startsWhenResumed = paused();
    if (!startsWhenResumed) play();
}

void GameLevelPlayer::parseLevel(std::shared_ptr<Package> package) {
    debugLog("parseLevel()");
    // This also discards a level that was read ahead but never played.
    next = std::make_unique<LevelRun>(level, std::move(package), shell, *board, gameController);
    debugLog("endParseLevel");
    next->onRewinding = [this](bool rewinding) { openToPointer(!rewinding); };
    next->onWon = [this](std::uint32_t levelLastState, std::uint32_t endGameState) {
        if (const auto report = onLevelGoOn) report(levelLastState, endGameState);
    };
}

void GameLevelPlayer::reportError() {
    debugLog("Error loading level");
    const auto report = onLevelError;
    // With nobody listening the failure passes silently, and the tutorials are left as they are.
    // play() then finds no next level and, if none is shown either, loads again.
    if (!report) return;
    if (current) current->resetTutorials();
    report(level.index);
}

void GameLevelPlayer::play() {
    // Reading the level ahead of time has failed, perhaps when nobody listened. This time it helps
    // or is reported.
    if (!next && !current) return loadLevel(level);
    if (next) {
        // The old run and its sounds have to go before the new one starts, as unloadLevel() clears
        // the sounds of the level and fades its music.
        if (current) unloadLevel();
        current = std::move(next);
    }
    current->playLevel();
    // Index 4 is tracked as "Game/Level05_" and index 11 as "Game/Level12_", each followed by the
    // codename.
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
    // While level 3 is shown and level 4 has been read ahead, this is still 3; it becomes 4 when
    // play() swaps them.
    return current ? current->level.index : level.index;
}

std::string_view GameLevelPlayer::playMode() const {
    return current ? current->playMode() : std::string_view();
}

std::shared_ptr<const Clip> GameLevelPlayer::currentAnimation() const {
    return current ? current->currentAnimation() : nullptr;
}

void GameLevelPlayer::game_goOn(std::uint32_t state) {
    // State 0 is ignored here and in game_end(). The check for a current run is part of
    // gameCommandsEnabled() and has to come first.
    if (gameCommandsEnabled() && state > 0) current->showInitialState(state);
}

void GameLevelPlayer::game_end(std::uint32_t endState) {
    if (gameCommandsEnabled() && endState > 0) current->setEndGameState(endState);
}

void GameLevelPlayer::game_setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                                               std::uint32_t state) {
    // Here a state of 0 is passed on like any other.
    if (gameCommandsEnabled()) current->setSlideOptionState(slide, option, state);
}

void GameLevelPlayer::game_collectExtra() {
    if (gameCommandsEnabled()) current->collectExtra();
}

void GameLevelPlayer::game_shake(double duration, double intensityX, double intensityY) {
    if (gameCommandsEnabled()) board->effects.shake(duration, intensityX, intensityY);
}

void GameLevelPlayer::game_achievement(const std::string& achievementId) {
    if (gameCommandsEnabled()) shell.unlockAchievement(achievementId);
}

void GameLevelPlayer::androidKeyHandler() {
    paused() ? pauseLayer->resume() : pauseButtonHandler();
}

void GameLevelPlayer::pauseButtonHandler() {
    // The menu comes first because it pauses the sounds that are playing; its own sound starts
    // after that.
    putPauseMenu();
    shell.audioController.playSFXSound("gamePause");
}

void GameLevelPlayer::androidPause() {
    board->effects.hideBands(); // they would lie across the layer for as long as the game rests
    // A layer that is closing is about to let the game go on, so it is opened again. One that
    // stays open needs nothing more.
    if (paused() && !pauseLayer->closing()) return;
    if (pauseLayer->darkOverlay) pauseLayer->darkOverlay->alpha = 1;
    putPauseMenu();
}

void GameLevelPlayer::putPauseMenu() {
    // The switches can have changed since the layer was last open, so they are set afresh each
    // time.
    pauseLayer->setMusicOn(shell.audioController.musicOn());
    pauseLayer->setSfxOn(shell.audioController.sfxOn());
    shell.audioController.pauseSoundPlaying();
    shell.stage.registry.write("pausedSoundInGame", true);
    add(pauseLayer);
    pauseLayer->open();
    if (current) current->pause();
    shell.trackEvent("pauseGame");
}

void GameLevelPlayer::quitPauseMenu() {
    remove(*pauseLayer);
}

// Sound, tutorial and remote come back as soon as the player chooses; the clip waits for
// pauseMenuOnResumeComplete(), when the layer is out of the way.
void GameLevelPlayer::pauseMenuOnResume() {
    shell.audioController.playSFXSound("gamePausedResume");
    shell.audioController.resumeSoundPaused();
    shell.stage.registry.write("pausedSoundInGame", false);
    if (!current) return;
    current->resumeTutorial();
    current->takeRemote();
}

void GameLevelPlayer::pauseMenuOnResumeComplete() {
    quitPauseMenu();
    shell.trackEvent("resumePausedGame");
    // A level that waited takes the place of the paused one, whose clip is then not resumed.
    // Clearing the flag lets the next pause end in the ordinary way.
    if (std::exchange(startsWhenResumed, false)) return play();
    if (current) current->resumeClip();
}

void GameLevelPlayer::pauseMenuOnRetry() {
    // Stopping silences all effects, so the sound of the button has to follow it. It also drops a
    // waiting level, and the retry concerns the one shown.
    stopLevel();
    shell.audioController.playSFXSound("gamePausedResume");
    if (current) current->playLevel();
}

void GameLevelPlayer::pauseMenuOnRetryComplete() {
    quitPauseMenu();
    shell.trackEvent("retryGame");
}

void GameLevelPlayer::pauseMenuOnMenu() {
    shell.siriController.view.reset();
    const auto report = onLevelExit;
    // Without a listener nobody would lead the player elsewhere, so the level is not stopped. The
    // report is copied beforehand, and levelIndex() still works after stopLevel(), which keeps the
    // current run.
    if (report) stopLevel();
    openToPointer(false);
    if (report) report(levelIndex());
    // This comes after stopLevel(), which would cut it off.
    shell.audioController.playSFXSound("gamePausedMenu");
    shell.trackEvent("quitGameAndGoToMenu");
}

void GameLevelPlayer::pauseMenuOnMusic(const std::shared_ptr<Clip>& clip) const {
    // The switch is made for this one flip and bound to the button that was pressed.
    SoundSwitch(shell, SoundSwitch::Kind::Music, clip).flip();
}

void GameLevelPlayer::pauseMenuOnSFX(const std::shared_ptr<Clip>& clip) const {
    SoundSwitch(shell, SoundSwitch::Kind::Effects, clip).flip();
}

void GameLevelPlayer::stopLevel() {
    // No other level shall start in its place, whether it is still on its way or has come in.
    loader.cancel();
    // Only a level that was to start by itself is dropped. One that was merely read ahead stays in
    // `next` for a later play().
    if (std::exchange(startsWhenResumed, false)) next = nullptr;
    if (current) current->stop();
    shell.audioController.stopAllPlayingMusicSounds();
    shell.audioController.stopAllPlayingSFXSounds();
    shell.stage.registry.write("pausedSoundInGame", false);
}
