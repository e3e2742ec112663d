/*
 * Fades the shared dark overlay in over a screen and out again.
 */
#include "home/Dimming.h"

namespace {

constexpr double seconds = 0.25;

} // namespace

void darken(const GameShell& shell, Node& screen) {
    screen.add(shell.darkOverlay);
    shell.stage.tweens.move(property(shell.darkOverlay, &Node::alpha), 1, seconds,
                            {.ease = linear});
}

void brighten(const GameShell& shell, Node& screen, bool now) {
    // The overlay leaves once the fade is complete. The screen is held by reference, so it has to
    // outlive the fade.
    const auto remove = [overlay = shell.darkOverlay, &screen] { screen.remove(*overlay); };
    shell.stage.tweens.move(property(shell.darkOverlay, &Node::alpha), 0, now ? 0 : seconds,
                            {.ease = linear, .onComplete = remove});
}
