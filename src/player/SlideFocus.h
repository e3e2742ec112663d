// The SlideFocus is how the slides are arranged with a remote control. Swipes lead the focus from
// one slide to the next. A press takes hold of the slide that has it, and until the next press the
// swipes move that slide and turn its options.
#pragma once

#include "input/SiriView.h"
#include "player/LevelScene.h"

class SlideSelectable;

class SlideFocus {
public:
    // Begins on slide 1. The remote's keys do what they do in the other view.
    SlideFocus(const LevelScene& scene, const SiriView& keys, const GameShell& shell);
    ~SlideFocus();

    const std::shared_ptr<SiriView> siriView;

    Signal<> moved;   // to another slide
    Signal<> gripped; // the slide has been taken hold of, or let go

    // The slide that is held; a null pointer when none is.
    const Slide* held() const;

    void setArranging(bool arranging);

private:
    SlideDraggableSprite& focused() const { return *row[siriView->selection()->position]; }
    void followSlots();
    void grip();
    void moveHeld(Swipe swipe);

    std::vector<LevelScene::SpriteRef> row; // from the left
    std::shared_ptr<SlideSelectable> glow;
};
