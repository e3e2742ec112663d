// A LevelRun is a level that the player is in. It begins with the intro. Then the slides are
// arranged and a clip shows what comes of it, again and again, until as many plays are won in a row
// as the level asks for. A play that fails leads back to the first.
#pragma once

#include "core/Level.h"
#include "game/GameController.h"
#include "player/ClipPlayer.h"
#include "player/LevelExtra.h"
#include "player/SlideFocus.h"
#include "player/Tutorial.h"

class LevelRun {
public:
    // The player arranges the slides, or a clip plays.
    static constexpr std::string_view PLAY_MODE_SELECT = "playModeSelect";
    static constexpr std::string_view PLAY_MODE_PLAY = "playModePlay";

    // Reads the scene of the package. Nothing of it is on the board before the level starts. The
    // game controller tells how each clip has ended.
    LevelRun(const Level& level, std::shared_ptr<Package> package, const GameShell& shell,
             LevelBoard& board, GameController& gameController);
    ~LevelRun();

    const Level level;

    // The last play is won: with which state, and at which ending of the story, 0 for none.
    std::function<void(std::uint32_t levelLastState, std::uint32_t endGameState)> onWon;

    // The tape begins to be wound, when the player can do nothing, and comes to rest.
    std::function<void(bool rewinding)> onRewinding;

    void playLevel();
    void initializeLevel(); // everything back to its beginning
    void stop();            // where it is; the picture stays
    void resetTutorials() { tutorial = nullptr; }

    void playButtonHandler();
    void rewindButtonHandler();

    // What a clip can do to the level. Only one that plays in its own time is to be obeyed.
    bool gameCommandsEnabled() const;
    void showInitialState(std::uint32_t state);
    void setEndGameState(std::uint32_t state) { endGameState = state; }
    void setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state);
    void collectExtra();

    void pause(); // both the tutorial and the clip
    void resumeTutorial();
    void resumeClip();

    void takeRemote() const; // so that it works the slides or, while a clip plays, the buttons

    std::string_view playMode() const { return mode; }
    std::shared_ptr<Clip> currentAnimation() const {
        return animationPlaying ? animationPlaying->clip : nullptr;
    }

private:
    // How far the player has come in the plays of the level.
    struct Attempt {
        std::uint32_t currentPlay = 1;
        std::uint32_t currentInitialState = 1;
        std::vector<std::shared_ptr<Clip>> animationsPlayedForRewind; // those of the plays won
    };

    bool levelIsEnding() const { return level.index >= std::int64_t(shell.numLevels); }
    void startLevel(bool initializing = true);
    void restartLevel();
    void setPlayMode(std::string_view mode);

    void playIntroAnimation();
    bool introPlays() const { return animationPlaying && animationPlaying->clip->name == "intro"; }
    void saveStateAndSetEnding();

    std::shared_ptr<Clip> getAnimation(const Play& playAnm) const;
    void startAnimation(std::shared_ptr<Clip> anmClip);
    void endAnimation(bool animationCompleted = false);
    void winPlay();
    void failPlay();
    void takeBackPlay();
    void setRewinding(bool on);

    const GameShell& shell;
    LevelBoard& board;
    GameController& gameController;
    const std::shared_ptr<Package> package;
    const std::string anmPrefix; // begins the names of the level's clips

    LevelScene scene;
    LevelExtra extra;
    std::unique_ptr<SlideFocus> focus; // only with a remote control
    std::unique_ptr<Tutorial> tutorial;
    std::unique_ptr<ClipPlayer> animationPlaying;

    std::string_view mode;
    Attempt attempt;
    LevelScene::Arrangement levelSlidesFirstPlay; // as the first play was begun; empty before that
    std::uint32_t endGameState = 0;
    bool rewinding = false;
};
