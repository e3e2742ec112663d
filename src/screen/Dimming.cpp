#include "screen/Dimming.h"

namespace {

constexpr double seconds = 0.25;

} // namespace

void darken(const GameShell& shell, Node& screen) {
    screen.add(shell.darkOverlay);
    shell.stage.tweens.move(property(shell.darkOverlay, &Node::alpha), 1, seconds,
                            {.ease = linear});
}

void brighten(const GameShell& shell, bool now) {
    const NodeRef overlay = shell.darkOverlay;
    shell.stage.tweens.move(property(overlay, &Node::alpha), 0, now ? 0 : seconds,
                            {.ease = linear, .onComplete = [overlay] { overlay->leave(); }});
}
