/*
 * Plays the arrangements of a level's answer in turn, each as soon as the slides can be moved, and
 * then waits until the player has gone on to another level.
 */
#include "story/Expert.h"

#include "story/Answer.h"

bool Expert::winLevel(std::uint32_t lastState) {
    if (!arranger.waitForSlides()) return false;
    const GameLevelPlayer& player = rehearsal.levelPlayer();
    const std::int32_t index = player.levelIndex();
    const Level& level = rehearsal.game->gameFlow().levels[index];
    for (const auto& arrangement : findAnswer(level, arranger.slides(), lastState)) {
        if (!arranger.waitForSlides()) return false;
        arranger.arrange(arrangement);
        arranger.pressPlay();
    }
    return rehearsal.waitUntil([&] { return player.levelIndex() != index; });
}
