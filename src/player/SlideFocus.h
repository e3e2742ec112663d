// The SlideFocus is how the slides are arranged with a remote control. Swipes lead the focus from
// one slide to the next. A press takes hold of the slide that has it, and until the next press the
// swipes move that slide and turn its options.
#pragma once

#include "display/SlideSelectable.h"
#include "input/SiriView.h"
#include "player/LevelScene.h"

class SlideFocus {
public:
    // Begins on slide 1. The remote's keys do what they do in the other view.
    SlideFocus(const LevelScene& scene, const SiriView& keys, const GameShell& shell);
    ~SlideFocus();

    const std::shared_ptr<SiriView> siriSelectView;

    Signal<> moved;   // to another slide
    Signal<> gripped; // the slide has been taken hold of, or let go

    // The slide that is held; a null pointer when none is.
    const Slide* held() const;

    void setArranging(bool arranging);

private:
    SlideSelectable* focused() const;
    void followSlots();

    void siriSelectSelectionChanged(const NodeRef& mcSelected, const NodeRef& mcUnselected);
    void siriSelectClickHandler();
    void siriSelectSelectedLockedSwipeHandler(Swipe swipe);

    // One on each slide's sprite, from the left.
    std::vector<std::shared_ptr<SlideSelectable>> slidesSelectables;
};
