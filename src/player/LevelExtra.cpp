/*
 * Remembers whether the level's extra was found, both in a flag for this visit and as a bit of the
 * saved state, and unlocks achievements by the number of bits set.
 */
#include "player/LevelExtra.h"

#include "utils/BitmaskUtils.h"

#include <bit>

LevelExtra::LevelExtra(std::uint32_t number, const GameShell& shell)
    : number(number)
    , shell(shell) {}

bool LevelExtra::collected() const {
    return extraCollected ||
           (number > 0 && BitmaskUtils::uintGetBit(shell.stateObject.extra, number - 1));
}

void LevelExtra::collect(const Clip& clip) {
    if (number == 0) return;
    if (collected()) {
        // Found before: the clip's pick-up effect is hidden and put on its first frame.
        if (const auto pickUp = clip.child<Clip>("extra_fx")) {
            pickUp->visible = false;
            pickUp->gotoAndStop(1);
        }
        return;
    }
    // Has to be set first, because hideIfCollected asks collected().
    extraCollected = true;
    hideIfCollected(clip);
    const auto extras = BitmaskUtils::uintSetBit(shell.stateObject.extra, number - 1);
    if (extras == shell.stateObject.extra) return;
    shell.saveState({.extra = extras});
    const int count = std::popcount(extras);
    // The thresholds build on each other: a count of 10 unlocks extras_10 and extras_5.
    if (count >= 15) shell.unlockAchievement("extras_all");
    if (count >= 10) shell.unlockAchievement("extras_10");
    if (count >= 5) shell.unlockAchievement("extras_5");
}

void LevelExtra::hideIfCollected(const Clip& clip) const {
    if (!collected()) return;
    if (const NodeRef extra = clip.child("extra")) extra->visible = false;
}
