// The MainGameApp is the application: it puts together everything that lives as long as the game
// runs, leads the player from the splash to the title screen, and lets the game rest while he is
// elsewhere.
#pragma once

#include "app/Account.h"
#include "app/CloudCopy.h"
#include "app/ExtraCollectedPopup.h"
#include "app/GameFlow.h"
#include "app/Layout.h"
#include "app/Progress.h"
#include "app/StartUp.h"
#include "audio/AudioController.h"
#include "utils/EndingStateManager.h"

// What kind of device the game runs on, and where its files are.
struct Platform {
    std::string operatingSystem = "Android"; // "tvOS" in it means a TV with a remote control
    bool android = true;
    std::filesystem::path installDirectory;
    std::filesystem::path storageDirectory; // empty where nothing can be saved
};

class MainGameApp {
public:
    // Where a file is missing that the game can't do without, this or a later frame ends it by an
    // exception that says so in plain words.
    MainGameApp(Stage& stage, Speaker& speaker, const Platform& platform);
    ~MainGameApp();
    MainGameApp(const MainGameApp&) = delete;
    MainGameApp& operator=(const MainGameApp&) = delete;

    // The player has gone elsewhere, and is back.
    void deactivateHandler();
    void activateHandler();

    void saveState(const ProgressChange& change);
    void clearState();
    void initScaleUpButton(Node& button, double scaleUp = 1.125);

    // Where the player is, for whoever plays the game without a hand on the screen.
    const GameFlow& gameFlow() const { return flow; }

private:
    GameShell makeShell(const Platform& platform);
    void addClasses();
    void load(const std::string& name, std::function<void(Package&)> loaded);

    // Makes a screen out of the root of its package.
    template <class Screen>
    ClassSpace::Maker make() const {
        return [this](std::shared_ptr<const Timeline> timeline) {
            return std::make_shared<Screen>(std::move(timeline), shell);
        };
    }

    // The start, step by step.
    void init();
    void loadInitialContent();
    void loadConfig();
    void loadCommon();
    void commonLoadedHandler();
    void menuContentLoaded();
    void homeLoadedHandler(Package& home);
    void loadSettings();
    void loadFirstHomeAnimation();
    void startGameService();
    void androidSetIndexLevelPlayingAndContinue();
    void preloadFirstLevel();

    Stage& stage;
    const Installation installation;
    std::vector<std::shared_ptr<Package>> packages; // of the whole run
    std::vector<Listener> pressFeedback;

    AudioController audioController;
    SiriController siriController;
    EndingStateManager endingsManager{GameShell::numFinals};
    Progress progress;
    std::vector<Level> levels;

    const Layout layout;
    GameShell shell;
    ScreenChanges screens;

    GameServices gameServices;
    Achievements achievements;
    Account account;
    CloudCopy cloudCopy;

    GameFlow flow;
    StartUp startUp;
    std::unique_ptr<ExtraCollectedPopup> extraCollectedPopup;

    bool active = true;
    double deactivationMomentFrameRate = 0;
};
