/*
 * A drag has two phases that share one listener, `moving`: first the strip follows the finger
 * frame by frame, then it glides to the place that restAt names. The owner has to set restAt
 * before a finger lets go, and to keep minPosition no greater than maxPosition, as std::clamp
 * demands.
 */
#include "menu/StripDrag.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double longestStretch = 250; // further the finger can't pull it beyond an end
constexpr double stretchedPull = 0.025;

} // namespace

StripDrag::StripDrag(const GameShell& shell, NodeRef strip, Glide glide)
    : shell(shell)
    , strip(std::move(strip))
    , glide(glide) {}

double StripDrag::distance() const {
    return std::abs(strip->x - dragX);
}

void StripDrag::downHandler() {
    stageX = shell.stage.pointerAt().x;
    dragX = strip->x;
    vscroll = 0;
    // This replaces the listener of a glide that is still under way, so a finger catches the strip
    // in the middle of it.
    moving = strip->frameEntered.listen([this] { draggingHandler(); });
    lettingGo = shell.stage.released.listen([this](const PointerEvent&) { upHandler(); });
}

void StripDrag::stop() {
    moving = lettingGo = nullptr;
}

void StripDrag::draggingHandler() {
    const double before = strip->x;
    const double pointer = shell.stage.pointerAt().x;
    const double scrollIncX = (pointer - std::exchange(stageX, pointer)) / shell.container->scaleX;
    const double end = std::clamp(before, minPosition, maxPosition);
    const double stretch = std::abs(before - end);
    // At 125 beyond an end the finger's pull counts half, and the next line draws the strip back
    // by 125 * 0.025, about 3.1. From 250 on the pull counts nothing.
    strip->x += scrollIncX * std::max(0., 1 - stretch / longestStretch);
    if (stretch > 0) strip->x += (end - strip->x) * stretchedPull;
    vscroll = strip->x - before;
    if (onMove) onMove();
}

void StripDrag::upHandler() {
    // restAt may change vscroll through its reference, and the glide then begins with that swing.
    // The clamp brings a stretched strip back to its end.
    inertiaX = std::clamp(restAt(vscroll), minPosition, maxPosition);
    lettingGo = nullptr;
    moving = strip->frameEntered.listen([this] { inertiaHandler(); });
}

void StripDrag::inertiaHandler() {
    strip->x += (inertiaX - strip->x + vscroll) * glide.inertiaFrict;
    vscroll *= glide.vscrollFrict;
    const bool there = std::abs(strip->x - inertiaX) < glide.nearness;
    if (there) {
        // The approach only ever gets nearer by a share of the way, so the last bit is made up
        // here.
        strip->x = inertiaX;
        stop();
    }
    if (onMove) onMove();
    if (there && onRest) onRest();
}
