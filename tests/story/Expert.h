// The Expert is a player who knows every answer. He only has a finger.
#pragma once

#include "rehearsal/Rehearsal.h"

class Expert {
public:
    explicit Expert(Rehearsal& rehearsal);

    // Wins the level that has just begun, with a certain last state if one is given, and picks up
    // its extra. Whether another level has begun.
    bool winLevel(std::uint32_t lastState = 0);

private:
    using SpriteRef = std::shared_ptr<SlideDraggableSprite>;

    const GameFlow& flow() const { return rehearsal.game->gameFlow(); }
    bool waitForSlides();
    std::vector<SpriteRef> slidesOnScreen() const;
    void arrange(const LevelScene::Arrangement& wanted);
    Point middleOf(const SlideDraggableSprite& slide) const;

    Rehearsal& rehearsal;
    const std::vector<Level> levels;
};
