// The GameFlow decides where the player goes next: from Home through the level map into a level,
// from a won level to the next one or to an ending, and back.
//
// While the first level is all that he has reached, it stays loaded, so that he gets into it at
// once.
#pragma once

#include "app/Achievements.h"
#include "app/ScreenChanges.h"
#include "home/Home.h"
#include "home/Settings.h"
#include "menu/Gallery.h"
#include "menu/Menu.h"
#include "player/GameLevelPlayer.h"

class GameFlow {
public:
    GameFlow(const GameShell& shell, const std::vector<Level>& levels, ScreenChanges& screens,
             const Achievements& achievements);

    // Puts the player's progress back to its beginning.
    std::function<void()> clearState;

    const std::vector<Level>& levels;    // the level table
    std::uint32_t indexLevelPlaying = 0; // a place in it
    const std::shared_ptr<GameLevelPlayer> levelPlayer;
    std::shared_ptr<Home> homeScreen;
    std::shared_ptr<Menu> menuScreen;
    std::shared_ptr<Gallery> galleryScreen;   // made at the first visit
    std::shared_ptr<Settings> settingsScreen; // only with a remote control

    // The one put up last.
    const NodeRef& currentScreen() const { return screens.currentScreen(); }

    // The screens come in one after the other while the game starts.
    void takeMenu(std::shared_ptr<Menu> menu);
    void takeHome(std::shared_ptr<Home> home);
    void takeSettings(std::shared_ptr<Settings> settings);

    void putHome();

    // Gives Home the background of the ending reached last, without which it isn't shown.
    void loadHomeAnimation(std::function<void()> then);

    // Reads a level ahead of time, behind whatever is on the screen.
    void loadLevel(const Level& level, std::function<void()> onLevelLoadedFunc,
                   std::function<void()> onLevelErrorFunc);

    // The player has confirmed on that screen that he wants to begin anew. Its alert closes when
    // the first level is ready.
    void homeClearState();
    void settingsClearState();

private:
    // A wish of the player to go elsewhere; dropped while he is on his way already.
    std::function<void()> change(void (GameFlow::*step)());

    void quitHomeAndContinue();
    void quitMenuAndBackHome();
    void quitMenuAndPutGallery();
    void quitMenuAndPutSettings();
    void quitGalleryAndBackMenu();
    void quitSettingsAndBackMenu();
    void putMenu(std::uint32_t centerLevel = 0);
    void putGallery();
    void putSettings();
    void galleryStateChange(std::uint32_t extraViewed);

    void playMenuLevel(std::uint32_t index);
    void quitMenuAndPlayLevel();
    void stayOnMenu(std::uint32_t centerLevel = 0);
    void fadeHomeMusic();
    void levelLoaded();
    void playLoadedLevel();
    void setLevelCallbacks();
    void levelGoOn(std::uint32_t levelLastState, std::uint32_t endGameState);
    void playNextLevel(std::uint32_t levelLastState);
    void playLevel(const Level& level);
    void chooseEnding(std::uint32_t number);
    void endStory(std::uint32_t ending);
    void levelExit(std::uint32_t index);
    void levelError(std::uint32_t index);

    void restoreFirstLevel(std::uint32_t levelBefore, std::function<void()> then);

    const GameShell& shell;
    ScreenChanges& screens;
    const Achievements& achievements;
};
