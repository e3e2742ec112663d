/*
 * Keeps the outcome of the play in `finalState` and passes each wish to its callback, if one is
 * set.
 */
#include "game/GameController.h"

void GameController::goOn(std::uint32_t state) {
    // Noted before the callback runs, so that the callback can already read the new state.
    finalState = state;
    if (goOnCallback) goOnCallback(state);
}

void GameController::endGame(std::uint32_t state) {
    // An ending resets the state to 0; the ending's own number reaches the callback alone.
    finalState = 0;
    if (endGameCallback) endGameCallback(state);
}

void GameController::setSlideOptionState(std::uint32_t slide, std::uint32_t option,
                                         std::uint32_t state) {
    if (setSlideOptionStateCallback) setSlideOptionStateCallback(slide, option, state);
}

void GameController::collectExtra() {
    if (collectExtraCallback) collectExtraCallback();
}

void GameController::shake(double seconds, double intensityX, double intensityY) {
    if (shakeCallback) shakeCallback(seconds, intensityX, intensityY);
}

void GameController::achievement(const std::string& achievementId) {
    if (achievementCallback) achievementCallback(achievementId);
}
