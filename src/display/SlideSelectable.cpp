/*
 * Shows or hides a slide's glow and sets its brightness. Focus starts the pulsing, a lock replaces
 * it with full brightness, and losing the focus clears both; `advance` works out the pulse anew at
 * each step.
 */
#include "display/SlideSelectable.h"

#include "stage/Picture.h"
#include "stage/Stage.h"

#include <cmath>

namespace {

constexpr double tTween = 0.667; // seconds to swell, and as many to fade

} // namespace

SlideSelectable::SlideSelectable() {
    add(bitmap);
    setSelected(false);
}

void SlideSelectable::setSelectedBitmapData(std::shared_ptr<const Image> bmpd) {
    bitmap->removeAll();
    bitmap->add(std::make_shared<Picture>(std::move(bmpd)));
}

void SlideSelectable::setSelected(bool selected) {
    this->selected = bitmap->visible = selected;
    if (!selected) {
        locked = false;
        stopSelectedTween();
        bitmap->alpha = 0;
    } else if (!locked) {
        startSelectedTween();
    }
}

void SlideSelectable::lock() {
    if (!selected) return;
    locked = true;
    stopSelectedTween();
    bitmap->alpha = 1;
}

// Selecting again with the lock gone restarts the pulse, if the focus is still here.
void SlideSelectable::unlock() {
    locked = false;
    setSelected(selected);
}

void SlideSelectable::advance() {
    // A triangle wave read straight from the clock: 0 at 0 s, 0.5 at 0.3335 s, 1 at 0.667 s and 0
    // again at 1.334 s.
    if (swelling) bitmap->alpha = 1 - std::abs(std::fmod(stage()->now() / tTween, 2) - 1);
    Node::advance();
}
