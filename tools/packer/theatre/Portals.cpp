#include "tools/packer/theatre/Portals.h"

#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Places.h"
#include "tools/packer/theatre/Sight.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int portalOpens = 14;     // frames
constexpr double halfAPortal = 170; // units

// The portal that stands at a place in one of these frames.
Role* portalAt(Act& act, const Moment& place, int from, int to) {
    for (Role& role : act.roles)
        for (int frame = from; isPortal(role) && frame <= to; ++frame) {
            const Moment& there = role.at(frame);
            if (there.there && std::abs(there.x - place.x) < halfAPortal &&
                std::abs(there.y - place.y) < 2 * halfAPortal)
                return &role;
        }
    return nullptr;
}

// Behind the one who travels, unless the scene has a portal there; one that has opened for another
// traveller stays open for him. It is open in the frames given, and hurries to be gone where the
// tape comes to rest.
void openPortal(const Task& task, int from, int to) {
    int gone = to + portalOpens;
    if (const int rest = task.act.rewindPoint; task.frame < rest && gone >= rest) {
        gone = rest - 1;
        to = std::max(gone - portalOpens, (task.frame + gone) / 2);
    }
    const Moment place = task.role.at(task.frame);
    const double full = std::min(1., std::abs(place.scaleY)); // a small figure gets a small one
    Role* portal = portalAt(task.act, place, from - portalOpens, task.frame);
    if (portal && !portal->name.empty()) return;
    if (!portal) {
        portal = &task.act.add("", "portal", task.role.layer + Role::portals - Role::figures);
        const double half = full * halfAPortal;
        portal->from(1, [&](Moment& moment) {
            moment.x = std::clamp(place.x, half, stageWidth - half);
            moment.y = place.y;
        });
    }
    const auto open = [&](Moment& moment, double way) {
        const double width = full * way * way * (3 - 2 * way);
        if (moment.there && moment.scaleX > width) return;
        moment.there = true;
        moment.scaleX = width;
        moment.scaleY = full * (0.4 + 0.6 * way);
    };
    portal->during(from - portalOpens, from - 1, open);
    portal->during(from, to, [&](Moment& moment, double) { open(moment, 1); });
    portal->during(to + 1, gone, [&](Moment& moment, double way) { open(moment, 1 - way); });
}

// Lets go of all things in its hands. Beyond a portal somebody else's are waiting.
void layDown(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    for (const Attachment& attachment : act.attachments) {
        if (attachment.leader() != &role || attachment.to < frame || !attachment.inHand()) continue;
        Role& thing = *attachment.follower;
        if (thing.move("walk")) continue;
        act.release(thing, frame);
        fall(thing, frame, falling, role.at(frame).y);
    }
}

// Where the direction says, or through the portal that is there, or a little ahead.
Point wayOut(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    Point way = targetOf(task);
    if (!direction.words.empty()) return way;
    const Role* const portal = act.find("portal", frame);
    if (portal && portal->at(frame).there) return {act.seen(*portal, frame).x, way.y};
    constexpr double rightmost = 1900; // where a portal is clear of the button
    return {std::clamp(way.x + std::copysign(240, role.at(frame).scaleX),
                       std::min(way.x, halfAPortal), std::max(way.x, rightmost)),
            way.y};
}

// Two may touch with their rims, as on two low floors.
bool standInEachOther(const Rect& one, const Rect& other) {
    constexpr double rim = 0.1;
    return overlap(one, other) > rim * std::min(one.width * one.height, other.width * other.height);
}

} // namespace

void enter(const Task& task) {
    const Moment& now = task.role.at(task.frame);
    if (now.there && now.alpha < 1) return; // a direction and the portal's sound both say so
    carryOut("at", task);
    task.role.during(1, task.frame - 1, [](Moment& moment, double) { moment.there = false; });
    openPortal(task, task.frame, task.frame + 24);
    task.role.during(task.frame, task.frame + 9, [](Moment& moment, double way) {
        scale(moment, 0.3 + 0.7 * way);
        moment.alpha = std::min(1., way * 2);
    });
}

void leave(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    if (!role.at(frame).there) return;
    arrive(role, frame, wayOut(task));
    layDown(task);
    openPortal(task, frame - 30, frame + 12);
    const auto dwindle = [](Moment& moment, double way) {
        scale(moment, 1 - 0.7 * way);
        moment.alpha = std::min(1., 2 - 2 * way);
    };
    for (Role& each : act.roles)
        if (&each == &role || act.keepsTo(each, role, frame))
            each.during(frame, frame + 10, dwindle);
    role.from(frame + 11, [](Moment& moment) { moment.there = false; });
}

bool isPortal(const Role& role) {
    return role.name == "portal" || role.symbol == "portal";
}

bool portalsMeet(const Act& act) {
    std::vector<const Role*> portals;
    for (const Role& role : act.roles)
        if (isPortal(role)) portals.push_back(&role);
    for (auto one = portals.begin(); one != portals.end(); ++one)
        for (auto other = portals.begin(); other != one; ++other)
            for (int frame = 1; frame <= act.frames; ++frame)
                if (standInEachOther(act.boxOf(**one, frame), act.boxOf(**other, frame)))
                    return true;
    return false;
}
