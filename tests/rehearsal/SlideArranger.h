// The SlideArranger puts the slides of the level on the screen as it is told, with a finger.
#pragma once

#include "rehearsal/Rehearsal.h"

class SlideArranger {
public:
    using Slides = std::vector<std::shared_ptr<Slide>>; // from slide 1 up

    explicit SlideArranger(Rehearsal& rehearsal)
        : rehearsal(rehearsal) {}

    bool waitForSlides(); // until they can be arranged; whether it came to it
    Slides slides() const;
    void arrange(const LevelScene::Arrangement& wanted);
    void pressPlay();

private:
    using SpriteRef = std::shared_ptr<SlideDraggableSprite>;

    std::vector<SpriteRef> sprites() const;

    Rehearsal& rehearsal;
};
