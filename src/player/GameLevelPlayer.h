// The GameLevelPlayer is the screen on which levels are played. It holds the level that is shown
// and sometimes the next one, read ahead of time, and it pauses the game.
#pragma once

#include "player/LevelLoader.h"
#include "player/LevelRun.h"
#include "player/PauseLayer.h"

class GameLevelPlayer : public Node {
public:
    // The content layer of the shell is in its place by now.
    explicit GameLevelPlayer(const GameShell& shell);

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

private:
    void appear();
    void vanish();

    void parseLevel(std::shared_ptr<Package> package);
    void reportError();

    bool paused() const { return holds(*pauseLayer); }
    void pauseButtonHandler();
    void putPauseMenu();
    void pauseMenuOnResume();
    void pauseMenuOnResumeComplete();
    void pauseMenuOnRetry();
    void pauseMenuOnRetryComplete();
    void pauseMenuOnMenu();
    void stopLevel();

    const GameShell& shell;
    const std::shared_ptr<LevelBoard> board;
    const std::shared_ptr<PauseLayer> pauseLayer;
    std::vector<Listener> listeners;
    Listener backKey;

    LevelLoader loader;
    Level level; // the one last asked for
    std::unique_ptr<LevelRun> current, next;
    bool startsWhenResumed = false; // the next one, which came in while the game was paused
};
