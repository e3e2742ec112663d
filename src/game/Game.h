// The Game is what the clips of a level know of the game around them: a few wishes, handed on to
// whoever controls the game just now, and the language that the player reads.
#pragma once

#include "game/IGameController.h"

#include <functional>
#include <vector>

class Clip;

class Game {
public:
    // Without one, every wish goes unheard.
    static IGameController* controller;

    // The player's languages, the preferred one first; those of the system unless a test sets them.
    static std::function<std::vector<std::string>()> languages;

    static void goOn(std::uint32_t state = 0);
    static void end(std::uint32_t endState = 0);
    static void setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state);
    static void extra();
    static void shake(double seconds = 1, double intensityX = 0.5, double intensityY = NAN);
    static void achievement(const std::string& achievementId);

    // The frame label of a clip that exists in several languages: the first of the player's
    // languages that the clip has a label for, else "en".
    static std::string getLanguageLabel(const Clip& clip);
};
