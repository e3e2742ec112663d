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

void StripDrag::press() {
    stageX = shell.stage.pointerAt().x;
    dragX = strip->x;
    vscroll = 0;
    moving = strip->frameEntered.listen([this] { follow(); });
    lettingGo = shell.stage.released.listen([this](const PointerEvent&) { release(); });
}

void StripDrag::stop() {
    moving = lettingGo = nullptr;
}

void StripDrag::follow() {
    const double before = strip->x;
    const double pointer = shell.stage.pointerAt().x;
    const double wanted = (pointer - std::exchange(stageX, pointer)) / shell.container->scaleX;
    const double end = std::clamp(before, minPosition, maxPosition);
    const double stretch = std::abs(before - end);
    strip->x += wanted * std::max(0., 1 - stretch / longestStretch);
    if (stretch > 0) strip->x += (end - strip->x) * stretchedPull;
    vscroll = strip->x - before;
    if (onMove) onMove();
}

void StripDrag::release() {
    inertiaX = std::clamp(restAt(vscroll), minPosition, maxPosition);
    lettingGo = nullptr;
    moving = strip->frameEntered.listen([this] { settle(); });
}

void StripDrag::settle() {
    strip->x += (inertiaX - strip->x + vscroll) * glide.share;
    vscroll *= glide.swingLeft;
    const bool there = std::abs(strip->x - inertiaX) < glide.nearness;
    if (there) {
        strip->x = inertiaX;
        stop();
    }
    if (onMove) onMove();
    if (there && onRest) onRest();
}
