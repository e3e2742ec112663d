// The GameController notes how the clip that is playing has ended and hands each of its wishes on
// to a function of the level player.
#pragma once

#include "game/IGameController.h"

#include <functional>

class GameController : public IGameController {
public:
    std::function<void(std::uint32_t state)> goOnCallback;
    std::function<void(std::uint32_t state)> endGameCallback;
    std::function<void(std::uint32_t slide, std::uint32_t option, std::uint32_t state)>
        setSlideOptionStateCallback;
    std::function<void()> collectExtraCallback;
    std::function<void(double seconds, double intensityX, double intensityY)> shakeCallback;
    std::function<void(const std::string& achievementId)> achievementCallback;

    // The state that the latest `goOn` gave, or 0 after `endGame`. The level player sets it to -1
    // when a clip starts, so that a clip that leaves it there has lost the play.
    std::int32_t finalState = 0;

    void goOn(std::uint32_t state = 0) override;
    void endGame(std::uint32_t state = 0) override;
    void setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                             std::uint32_t state) override;
    void collectExtra() override;
    void shake(double seconds = 1, double intensityX = 0.5, double intensityY = NAN) override;
    void achievement(const std::string& achievementId) override;
};
