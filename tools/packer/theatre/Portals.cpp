#include "tools/packer/theatre/Portals.h"

#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Places.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int portalOpens = 14;     // frames
constexpr double halfAPortal = 170; // units

// Behind the one who travels, unless a portal stands there already. It is open in the
// frames given, and hurries to be gone where the tape comes to rest.
void openPortal(const Task& task, int from, int to) {
    int gone = to + portalOpens;
    if (const int rest = task.act.rewindPoint; task.frame < rest && gone >= rest) {
        gone = rest - 1;
        to = std::max(gone - portalOpens, (task.frame + gone) / 2);
    }
    const Moment place = task.role.at(task.frame);
    const auto near = [&](const Role& role) {
        const Moment& there = role.at(from);
        return role.name == "portal" && there.there && std::abs(there.x - place.x) < 150;
    };
    if (std::ranges::any_of(task.act.roles, near)) return;
    Role& portal = task.act.add("", "portal", task.role.layer + Role::portals - Role::figures);
    const double full = std::min(1., std::abs(place.scaleY)); // a small figure gets a small one
    const auto size = [&](Moment& moment, double way) {
        moment.scaleX = full * way * way * (3 - 2 * way);
        moment.scaleY = full * (0.4 + 0.6 * way);
    };
    portal.during(from - portalOpens, gone, [&](Moment& moment, double) {
        moment.there = true;
        moment.x = std::clamp(place.x, full * halfAPortal, stageWidth - full * halfAPortal);
        moment.y = place.y;
        size(moment, 1);
    });
    portal.during(from - portalOpens, from - 1, size);
    portal.during(to + 1, gone, [&](Moment& moment, double way) { size(moment, 1 - way); });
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
    role.during(frame, frame + 10, [](Moment& moment, double way) {
        scale(moment, 1 - 0.7 * way);
        moment.alpha = std::min(1., 2 - 2 * way);
    });
    role.from(frame + 11, [](Moment& moment) { moment.there = false; });
}
