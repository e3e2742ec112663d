// The GameLevelPlayer is the screen on which levels are played. It holds the level that is shown
// and sometimes the next one, read ahead of time, and it pauses the game.
#pragma once

#include "player/LevelLoader.h"
#include "player/LevelRun.h"
#include "player/PauseLayer.h"

class GameLevelPlayer : public Node {
public:
    static constexpr std::string_view PLAY_MODE_SELECT = LevelRun::PLAY_MODE_SELECT;
    static constexpr std::string_view PLAY_MODE_PLAY = LevelRun::PLAY_MODE_PLAY;

    // The content layer of the shell is in its place by now.
    explicit GameLevelPlayer(const GameShell& shell);
    ~GameLevelPlayer() override;

    const std::shared_ptr<PauseLayer> pauseLayer;

    // Reports, each of which may be absent. An index is a level's place in the level table.
    std::function<void()> onLevelLoaded;
    std::function<void(std::uint32_t levelLastState, std::uint32_t endGameState)> onLevelGoOn;
    std::function<void(std::int32_t index)> onLevelExit;  // the player leaves the paused level
    std::function<void(std::int32_t index)> onLevelError; // the level can't be loaded

    // Reads a level and starts it in place of the one shown, or only reads it ahead of time. A
    // level that can't be loaded leaves everything as it was.
    void loadLevel(const Level& level, bool loadAndPlay = true);

    void play(const Level& level) { loadLevel(level); }
    void play(); // the level that was read ahead of time, else the one shown, from its beginning

    void unloadLevel();
    void initializeLevel(); // back to its beginning, while nobody sees it

    std::int32_t levelIndex() const;   // of the level shown, else of the one last asked for
    std::string_view playMode() const; // of the level shown; empty before one has started

    // The intro or the outcome that is played or wound back; none while the player arranges.
    std::shared_ptr<const Clip> currentAnimation() const;

    void androidPause(); // at once, and without a sound

    // What the clips ask of the Game. They are not obeyed while they are wound like a tape, nor
    // when a cue runs ahead of its time.
    void game_goOn(std::uint32_t state);
    void game_end(std::uint32_t endState);
    void game_setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state);
    void game_collectExtra();
    void game_shake(double duration = 1, double intensityX = 0.5, double intensityY = NAN);
    void game_achievement(const std::string& achievementId);

private:
    void controlGame();
    void setUpPauseLayer();
    void appear();
    void vanish();

    void levelLoadedHandler(std::shared_ptr<Package> package, bool loadAndPlay);
    void parseLevel(std::shared_ptr<Package> package);
    void reportError();

    bool paused() const { return holds(*pauseLayer); }
    void androidKeyHandler();
    void pauseButtonHandler();
    void putPauseMenu();
    void quitPauseMenu();
    void pauseMenuOnResume();
    void pauseMenuOnResumeComplete();
    void pauseMenuOnRetry();
    void pauseMenuOnRetryComplete();
    void pauseMenuOnMenu();
    void pauseMenuOnMusic(const std::shared_ptr<Clip>& clip) const;
    void pauseMenuOnSFX(const std::shared_ptr<Clip>& clip) const;
    void stopLevel();

    bool gameCommandsEnabled() const { return current && current->gameCommandsEnabled(); }

    const GameShell& shell;
    const std::shared_ptr<LevelBoard> board;
    GameController gameController;
    std::vector<Listener> listeners;
    Listener backKey;

    LevelLoader loader;
    Level level; // the one last asked for
    std::unique_ptr<LevelRun> current, next;
    bool startsWhenResumed = false; // the next one, which came in while the game was paused
};
