/*
 * Moves the strip in two phases, which take turns in the one listener for frames: follow() while
 * the finger is down, and settle() from its release until the strip rests. Each new press replaces
 * that listener, so it also catches a strip that is still gliding. The movement of the last frame
 * goes from the first phase into the second as its speed.
 */
#include "menu/MenuDrag.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double longestStretch = 250; // further the finger can't pull it beyond an end
constexpr double stretchedPull = 0.025;

} // namespace

MenuDrag::MenuDrag(const GameShell& shell, NodeRef strip, int snap, std::function<void()> onMove)
    : shell(shell)
    , strip(std::move(strip))
    , snap(snap)
    , onMove(std::move(onMove)) {}

double MenuDrag::distance() const {
    return std::abs(strip->x - levelsDragX);
}

void MenuDrag::press() {
    stageX = shell.stage.pointerAt().x;
    levelsDragX = strip->x;
    vscroll = 0;
    moving = strip->frameEntered.listen([this] { follow(); });
    lettingGo = shell.stage.released.listen([this](const PointerEvent&) { release(); });
}

void MenuDrag::stop() {
    moving = lettingGo = nullptr;
}

void MenuDrag::follow() {
    const double before = strip->x;
    const double pointer = shell.stage.pointerAt().x;
    // Pixels become units of the strip, which lies in the scaled container.
    const double wanted = (pointer - std::exchange(stageX, pointer)) / shell.container->scaleX;
    const double end = std::clamp(before, minPosition, 0.);
    const double stretch = std::abs(before - end);
    // Pulled 100 beyond an end, the strip follows with 1 - 100 / 250 = 0.6 of the finger's way,
    // and at 250 not at all.
    strip->x += wanted * std::max(0., 1 - stretch / longestStretch);
    if (stretch > 0) strip->x += (end - strip->x) * stretchedPull;
    vscroll = strip->x - before;
    onMove();
}

void MenuDrag::release() {
    const double nearest = std::floor((strip->x + 5 * vscroll) / snap + 0.5) * snap;
    inertiaX = std::clamp(nearest, minPosition, 0.);
    lettingGo = nullptr;
    moving = strip->frameEntered.listen([this] { settle(); });
}

void MenuDrag::settle() {
    strip->x += (inertiaX - strip->x + vscroll) * 0.1;
    vscroll *= 0.9;
    // Steps of a tenth would come ever closer without arriving, so the last unit is skipped.
    if (std::abs(strip->x - inertiaX) < 1) {
        strip->x = inertiaX;
        stop();
    }
    onMove();
}
