/*
 * Moves the player between Home, the level map, the gallery, the settings and the levels. A press
 * that leads elsewhere goes through screens.begin(), which drops it while another change is on its
 * way; the step then hands screens.leave() what shall follow, and that puts the next screen.
 * Levels run in the one shared levelPlayer, whose handlers are swapped between loading and
 * playing. Much hangs on shell.stateObject.level: at 0 the first level is kept loaded and starts
 * without being read, above 0 levels are read on demand.
 */
#include "app/GameFlow.h"

#include "app/Deadline.h"
#include "audio/AudioController.h"
#include "screen/Analytics.h"
#include "utils/EndingStateManager.h"

#include <algorithm>

// The table is held by reference, for it may still be empty here and be filled later.
GameFlow::GameFlow(const GameShell& shell, const std::vector<Level>& levels, ScreenChanges& screens,
                   const Achievements& achievements)
    : levels(levels)
    , levelPlayer(std::make_shared<GameLevelPlayer>(shell))
    , shell(shell)
    , screens(screens)
    , achievements(achievements) {}

std::function<void()> GameFlow::change(void (GameFlow::*step)()) {
    return [this, step] {
        if (screens.begin()) (this->*step)();
    };
}

// Home

void GameFlow::takeHome(std::shared_ptr<Home> home) {
    homeScreen = std::move(home);
    homeScreen->onPlay = change(&GameFlow::quitHomeAndContinue);
    homeScreen->onClear = [this] { homeClearState(); };
}

void GameFlow::loadHomeAnimation(std::function<void()> then) {
    const auto done = [this, then = std::move(then)] {
        homeScreen->onAnimationLoaded = nullptr;
        then();
    };
    homeScreen->onAnimationLoaded = inTime(shell.stage.tweens, "HOME ANIMATION TIMEOUT!", done);
    // The background follows the saved ending: after ending 2 the name is home_2 and the
    // extension.
    const std::string name = "home_" + std::to_string(shell.stateObject.end) + packageExtension;
    homeScreen->loadAnimation(shell.installDirectory / "assets" / "home" / name);
}

void GameFlow::putHome() {
    screens.put(homeScreen, 0.1);
    shell.stage.frameRate = 30;
    analyticsTrackView("Home");
}

void GameFlow::quitHomeAndContinue() {
    if (shell.stateObject.level > 0) return screens.leave(0.5, [this] { putMenu(); });
    fadeHomeMusic();
    screens.leave(1, [this] { playLoadedLevel(); });
}

// The level map and the screens behind it

void GameFlow::takeMenu(std::shared_ptr<Menu> menu) {
    menuScreen = std::move(menu);
    menuScreen->onBack = change(&GameFlow::quitMenuAndBackHome);
    menuScreen->onGallery = change(&GameFlow::quitMenuAndPutGallery);
    menuScreen->onSettings = change(&GameFlow::quitMenuAndPutSettings);
    // change() can't pass an index on, so the check of screens.begin() is made here.
    menuScreen->onPlay = [this](std::uint32_t index) {
        if (screens.begin()) playMenuLevel(index);
    };
}

void GameFlow::putMenu(std::uint32_t centerLevel) {
    shell.stage.frameRate = 60;
    menuScreen->centerLevel = centerLevel;
    screens.put(menuScreen);
    analyticsTrackView("Menu");
}

void GameFlow::quitMenuAndBackHome() {
    screens.leave(0.5, [this] { loadHomeAnimation([this] { putHome(); }); });
}

void GameFlow::quitMenuAndPutGallery() {
    if (!galleryScreen) {
        galleryScreen = std::make_shared<Gallery>(shell);
        galleryScreen->onBack = change(&GameFlow::quitGalleryAndBackMenu);
        galleryScreen->onViewedChange = [this](std::uint32_t mask) { galleryStateChange(mask); };
        galleryScreen->onContentLoaded = [this] { putGallery(); };
        galleryScreen->onContentFailed = [this] { putMenu(); };
    }
    // Loading starts only when the map has left. Until the content is there, onContentLoaded puts
    // the gallery, and a failure leads back to the map, so that the next visit tries again.
    screens.leave(0.5, [this] {
        galleryScreen->contentLoaded() ? putGallery() : galleryScreen->loadContent();
    });
}

void GameFlow::putGallery() {
    screens.put(galleryScreen);
    analyticsTrackView("Gallery");
}

void GameFlow::galleryStateChange(std::uint32_t extraViewed) {
    shell.saveState({.extraViewed = extraViewed});
}

void GameFlow::quitGalleryAndBackMenu() {
    screens.leave(0.5, [this] { putMenu(); });
}

void GameFlow::takeSettings(std::shared_ptr<Settings> settings) {
    settingsScreen = std::move(settings);
    settingsScreen->onBack = change(&GameFlow::quitSettingsAndBackMenu);
    settingsScreen->onClear = [this] { settingsClearState(); };
}

void GameFlow::quitMenuAndPutSettings() {
    // The press has already begun a change, so the map must be put again for it to come to an end.
    if (!settingsScreen) return stayOnMenu();
    screens.leave(0.5, [this] { putSettings(); });
}

void GameFlow::putSettings() {
    screens.put(settingsScreen);
    analyticsTrackView("Settings");
}

void GameFlow::quitSettingsAndBackMenu() {
    screens.leave(0.5, [this] { putMenu(); });
}

// Into a level

void GameFlow::playMenuLevel(std::uint32_t index) {
    indexLevelPlaying = index;
    if (shell.stateObject.level == 0) return quitMenuAndPlayLevel();
    // The map stays up while the level is read. After a failure it is shown anew, centred on index
    // + 1 as in levelExit().
    loadLevel(
        levels.at(index), [this] { quitMenuAndPlayLevel(); },
        [this, index] { stayOnMenu(index + 1); });
}

// Shows the map anew, which makes it take presses again.
void GameFlow::stayOnMenu(std::uint32_t centerLevel) {
    menuScreen->leave();
    putMenu(centerLevel);
}

void GameFlow::quitMenuAndPlayLevel() {
    fadeHomeMusic();
    screens.leave(0.5, [this] { playLoadedLevel(); });
}

void GameFlow::fadeHomeMusic() {
    shell.audioController.fadeAndStopMusicSound("homeScreen");
}

void GameFlow::loadLevel(const Level& level, std::function<void()> onLevelLoadedFunc,
                         std::function<void()> onLevelErrorFunc) {
    const auto end = [this](const std::function<void()>& then) {
        levelLoaded();
        then();
    };
    levelPlayer->onLevelLoaded = [=] { end(onLevelLoadedFunc); };
    levelPlayer->onLevelError = [=](std::int32_t) { end(onLevelErrorFunc); };
    levelPlayer->loadLevel(level, false);
}

void GameFlow::levelLoaded() {
    levelPlayer->onLevelLoaded = nullptr;
    levelPlayer->onLevelError = nullptr;
}

// onLevelError has two meanings: while loadLevel() reads, it is the caller's failure step; while a
// level plays, it is levelError(). Since levelLoaded() clears it, these handlers must be set again
// before play.
void GameFlow::setLevelCallbacks() {
    levelPlayer->onLevelGoOn = [this](std::uint32_t levelLastState, std::uint32_t endGameState) {
        levelGoOn(levelLastState, endGameState);
    };
    levelPlayer->onLevelExit = [this](std::int32_t index) { levelExit(index); };
    levelPlayer->onLevelError = [this](std::int32_t index) { levelError(index); };
}

void GameFlow::playLoadedLevel() {
    screens.put(levelPlayer);
    setLevelCallbacks();
    levelPlayer->play();
}

// On from a won level

void GameFlow::levelGoOn(std::uint32_t levelLastState, std::uint32_t endGameState) {
    // Who pauses while the next level is on its way can try again the one that he has won.
    indexLevelPlaying = levelPlayer->levelIndex();
    if (indexLevelPlaying < shell.numLevels) return playNextLevel(levelLastState);
    // The rows from numLevels on are the endings, counted from 1 here: with 30 levels, index 31 is
    // ending 2.
    const std::uint32_t own = indexLevelPlaying - shell.numLevels + 1;
    endStory(endGameState > 0 ? endGameState : own);
}

void GameFlow::playNextLevel(std::uint32_t levelLastState) {
    const bool last = indexLevelPlaying == shell.numLevels - 1;
    // With 30 levels, winning index 28 saves and plays 29. Winning 29 with state 0 moves on to 30,
    // the first ending, which isn't saved as a level; a positive state picks the ending instead.
    if (last && levelLastState > 0)
        chooseEnding(levelLastState);
    else if (++indexLevelPlaying < shell.numLevels)
        shell.saveState({.level = std::int32_t(indexLevelPlaying)});
    playLevel(levels[indexLevelPlaying]);
    achievements.levelAchievement(indexLevelPlaying);
}

void GameFlow::playLevel(const Level& level) {
    setLevelCallbacks();
    levelPlayer->play(level);
}

void GameFlow::chooseEnding(std::uint32_t number) {
    EndingStateManager& endings = shell.endingsManager;
    // The number counts from 1, and the caller passes none below that, for 0 would wrap to a huge
    // index. With 3 endings, 5 is cut to 3 and gives 2.
    const std::uint32_t ending = std::min(number, shell.numFinals) - 1;
    // An ending that has got further than selected keeps its state.
    if (endings.getEnding(ending) < EndingStateManager::ENDING_SELECTED)
        endings.setEnding(ending, EndingStateManager::ENDING_SELECTED);
    shell.saveState({});
    indexLevelPlaying = shell.numLevels + ending;
}

void GameFlow::endStory(std::uint32_t ending) {
    // Saved first, because loadHomeAnimation() names its file by this value.
    shell.saveState({.end = std::int32_t(ending)});
    // In playNextLevel() the index has moved on by now; here it hasn't, so one is added.
    achievements.levelAchievement(indexLevelPlaying + 1);
    screens.begin();
    loadHomeAnimation([this] {
        indexLevelPlaying = shell.stateObject.level;
        screens.leave(0.5, [this] {
            levelPlayer->unloadLevel();
            shell.audioController.stopAllPlayingMusicSounds();
            shell.audioController.stopAllPlayingSFXSounds();
            putHome();
        });
    });
}

// Out of a level

void GameFlow::levelExit(std::uint32_t index) {
    if (!screens.begin()) return;
    screens.leave(0.5, [this, index] {
        // At level 0 the first level is only reset, since Home and the map start it without
        // loading. Otherwise the handlers go before the unloading, so that nothing reported then
        // leads on from a level already left.
        if (shell.stateObject.level == 0) {
            levelPlayer->initializeLevel();
        } else {
            levelPlayer->onLevelGoOn = nullptr;
            levelPlayer->onLevelExit = nullptr;
            levelPlayer->onLevelError = nullptr;
            levelPlayer->unloadLevel();
        }
        // The moods are shared by all levels and don't go with one.
        shell.audioController.stopAllPlayingMusicSounds();
        putMenu(index + 1);
    });
}

void GameFlow::levelError(std::uint32_t index) {
    // This may be dropped while another change is running; the error is reported all the same.
    levelExit(index);
    analyticsTrackException("Error al cargar el nivel " + std::to_string(index), true);
}

// A new beginning

void GameFlow::homeClearState() {
    // A copy, since clearState() changes the record and the old values are still needed: the end
    // tells whether Home's background must change, the level whether the first one must be read
    // again.
    const ProgressRecord before = shell.stateObject;
    clearState();
    const auto restore = [this, before] {
        restoreFirstLevel(before.level, [this] { homeScreen->quitClearAlert(); });
    };
    before.end > 0 ? loadHomeAnimation(restore) : restore();
}

void GameFlow::settingsClearState() {
    // Home's background isn't loaded here, as the way back from the map does that anyway.
    const std::uint32_t levelBefore = shell.stateObject.level;
    clearState();
    restoreFirstLevel(levelBefore, [this] { settingsScreen->quitClearAlert(); });
}

void GameFlow::restoreFirstLevel(std::uint32_t levelBefore, std::function<void()> then) {
    indexLevelPlaying = 0;
    // Above 0 the first level may no longer be the loaded one, so it is read again, and the alert
    // closes even if that fails. At 0 a reset is enough.
    if (levelBefore > 0) return loadLevel(levels.front(), then, then);
    levelPlayer->initializeLevel();
    then();
}
