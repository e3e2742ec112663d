/*
 * One tween drives two plain numbers, a frame and an angle, and each update copies them to every
 * portal, so all of them turn in step whether they are visible or not. Placement is separate:
 * hide() and show() touch neither the frame nor the rotation, so a portal can move to another
 * level without a break in its turning.
 */
#include "menu/MenuPortals.h"

#include <cmath>

namespace {

constexpr double framesPerSecond = 30;
constexpr double turns = 4; // of the ring, while the whirl plays once

} // namespace

MenuPortals::MenuPortals(const GameShell& shell, Node& strip)
    : tweens(shell.stage.tweens) {
    for (Portal& portal : portals) {
        portal = {shell.symbol("PortalAnmClip"), shell.symbol("PortalOverAnmClip")};
        strip.add(portal.anm, 0);
        strip.add(portal.overAnm);
        for (const auto& clip : {portal.anm, portal.overAnm}) {
            clip->stop();
            clip->openToPointer(false);
        }
    }
    hide();
}

void MenuPortals::tweenPortalsAnimation() {
    portalsAnmFrame = 1;
    portalsOverRotation = 0;
    // A whirl of 60 frames gives a tween of 2 seconds, in which the ring turns 1440 degrees. These
    // are whole turns, so starting again from 0 shows no jump.
    const double last = portals.front().anm->totalFrames();
    portalsAnmTween = tweens.move(
        {{property(portalsAnmFrame), last}, {property(portalsOverRotation), 360 * turns}},
        last / framesPerSecond,
        {.ease = linear,
         .onUpdate = [this] { update(); },
         .onComplete = [this] { tweenPortalsAnimation(); }});
}

void MenuPortals::stop() {
    if (portalsAnmTween) portalsAnmTween->kill();
}

void MenuPortals::update() {
    for (const Portal& portal : portals) {
        portal.anm->gotoAndStop(std::lround(portalsAnmFrame));
        portal.overAnm->rotation = portalsOverRotation;
    }
}

void MenuPortals::hide() {
    for (const Portal& portal : portals) portal.anm->visible = portal.overAnm->visible = false;
}

// Neighbours never share a portal.
void MenuPortals::show(std::size_t index, const Node& level, double alpha) {
    // Places 0 to 3 take portals 0 to 3, and place 4 takes portal 0 again, so a fifth neighbour
    // shown at once would pull the portal away from the first.
    const Portal& portal = portals[index % portals.size()];
    for (const auto& clip : {portal.anm, portal.overAnm}) {
        clip->visible = true;
        clip->x = level.x;
        clip->y = level.y;
        clip->scaleX = clip->scaleY = level.scaleX;
        clip->alpha = alpha;
    }
}
