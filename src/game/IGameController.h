// An IGameController is whoever carries out what the clips of a level ask of the game.
#pragma once

#include <cmath>
#include <cstdint>
#include <string>

class IGameController {
public:
    virtual ~IGameController() = default;

    // The play is won; a state above 0 is where the next play begins.
    virtual void goOn(std::uint32_t state = 0) = 0;

    // The story has reached an ending.
    virtual void endGame(std::uint32_t state = 0) = 0;

    // Slides and options are counted from 1.
    virtual void setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                                     std::uint32_t state) = 0;
    virtual void collectExtra() = 0;

    // When the intensity up and down is no number, the one across holds for both.
    virtual void shake(double seconds = 1, double intensityX = 0.5, double intensityY = NAN) = 0;
    virtual void achievement(const std::string& achievementId) = 0;
};
