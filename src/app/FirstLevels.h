// The first levels, one after the other: a small stand-in for the application that leads from the
// splash to the ending.
#pragma once

#include "audio/AudioController.h"
#include "core/Level.h"
#include "player/GameLevelPlayer.h"
#include "utils/EndingStateManager.h"

class FirstLevels {
public:
    FirstLevels(Stage& stage, Speaker& speaker);

    const GameLevelPlayer* player() const { return levelPlayer.get(); }

private:
    void loadShared(std::size_t next);
    void begin();

    Stage& stage;
    AudioController audio;
    EndingStateManager endings{2};
    ProgressRecord record;
    std::vector<Level> levels;
    std::vector<std::shared_ptr<Package>> packages;
    std::shared_ptr<Node> picture = std::make_shared<Node>();
    std::shared_ptr<Node> container = std::make_shared<Node>();
    std::unique_ptr<GameShell> shell;
    std::shared_ptr<GameLevelPlayer> levelPlayer;
    std::size_t playing = 0;
};
