/*
 * Fades the shell's one overlay in over a screen and out again, after which it leaves the screen,
 * ready for the next borrower.
 */
#include "screen/Dimming.h"

namespace {

constexpr double seconds = 0.25;

} // namespace

void darken(const GameShell& shell, Node& screen) {
    screen.add(shell.darkOverlay);
    shell.darkOverlay->openToPointer(true);
    shell.stage.tweens.move(property(shell.darkOverlay, &Node::alpha), 1, seconds,
                            {.ease = linear});
}

void brighten(const GameShell& shell, bool now) {
    const NodeRef overlay = shell.darkOverlay;
    const auto end = [overlay] {
        overlay->alpha = 0;
        overlay->openToPointer(true);
        overlay->leave();
    };
    // A fade still under way would go on changing alpha against the new one, or after end has run.
    shell.stage.tweens.killOf(overlay.get());
    if (now) return end();
    shell.stage.tweens.move(property(overlay, &Node::alpha), 0, seconds,
                            {.ease = linear, .onComplete = end});
}
