// A LevelRun is a level that the player is in. It begins with the intro; then he arranges the
// slides and sees what comes of it, again and again, until he has won as many plays in a row as the
// level asks for. A play that fails takes him back to the first.
#pragma once

#include "core/Level.h"
#include "game/GameController.h"
#include "player/ClipPlayer.h"
#include "player/LevelExtra.h"
#include "player/Tutorial.h"

class LevelRun {
public:
    // The player arranges the slides, or a clip plays.
    static constexpr std::string_view PLAY_MODE_SELECT = "playModeSelect";
    static constexpr std::string_view PLAY_MODE_PLAY = "playModePlay";

    // Reads the scene of the package, and leaves the board alone until the level starts.
    LevelRun(const Level& level, std::shared_ptr<Package> package, const GameShell& shell,
             LevelBoard& board);
    ~LevelRun();

    const Level level;

    // The last play is won: with which state, and at which ending of the story, 0 for none.
    std::function<void(std::uint32_t levelLastState, std::uint32_t endGameState)> onWon;

    // A clip is being wound, and until that is over the player can do nothing.
    std::function<void(bool rewinding)> onRewinding;

    void start();
    void initializeLevel(); // back to how it was before the start
    void stop();            // the picture stays as it is
    void endTutorial() { tutorial = nullptr; }

    void playArrangement();
    void rewindClip();

    // The hint of a tutorial and the clip go on one after the other.
    void pause();
    void resumeTutorial();
    void resumeClip();

    std::string_view playMode() const { return mode; }

private:
    // How far the player has come in the plays of the level.
    struct Attempt {
        std::uint32_t currentPlay = 1;
        std::uint32_t currentInitialState = 1;
        std::vector<std::shared_ptr<Clip>> wonClips;
    };

    bool isEnding() const { return level.index >= std::int64_t(shell.numLevels); }
    void showBeginning();
    void setPlayMode(std::string_view mode);

    void playIntroAnimation();
    bool introPlays() const { return playing && playing->clip->name == "intro"; }
    void saveStateAndSetEnding();

    std::shared_ptr<Clip> getAnimation(const Play& play) const;
    void startAnimation(std::shared_ptr<Clip> clip);
    void haltAnimation();
    void endAnimation();
    void winPlay();
    void failPlay();
    void restartLevel();
    void setRewinding(bool on);

    void obeyClips();

    const GameShell& shell;
    LevelBoard& board;
    const std::shared_ptr<Package> package;
    const std::string anmPrefix; // begins the names of the level's clips

    LevelScene scene;
    const LevelExtra extra;
    GameController gameController;
    std::unique_ptr<Tutorial> tutorial;
    std::unique_ptr<ClipPlayer> playing;

    std::string_view mode;
    Attempt attempt;
    LevelScene::Arrangement firstPlay; // as the first play was begun; empty before that
    std::uint32_t endGameState = 0;
    bool rewinding = false;
};
