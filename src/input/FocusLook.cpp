/*
 * Tweens both scales of a button to the given one, but switches its highlight at once.
 */
#include "input/FocusLook.h"

#include "stage/Tweens.h"

void showFocus(const NodeRef& button, bool focused, double scale, double seconds, Tweens& tweens) {
    tweens.move(
        {{property(button, &Node::scaleX), scale}, {property(button, &Node::scaleY), scale}},
        seconds, {.ease = exponentialOut});
    // The child goes before the frames: a clip that has an mc_selected stays in its frame.
    if (const NodeRef highlight = button->child("mc_selected"))
        highlight->visible = focused;
    else if (const auto clip = std::dynamic_pointer_cast<Clip>(button))
        focused ? clip->gotoAndStop("selected") : clip->gotoAndStop(1);
}
