/*
 * Keeps a moment of each role for every frame of a clip, and works out from these and the
 * attachments what is seen. perform() takes the directions, puts new roles on the stage and hands
 * verbs on together with the Act. Until finish(), a role's true place has to be asked of seen(),
 * since an attachment only overlays the role's own moments. finish() comes after the last
 * direction: it writes what is seen into the roles and drops the attachments. The roles lie in a
 * deque, so pointers to them survive when others are added.
 */
#include "tools/packer/theatre/Act.h"

#include "tools/packer/theatre/Bubbles.h"
#include "tools/packer/theatre/Conditions.h"
#include "tools/packer/theatre/Idling.h"
#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Shadows.h"
#include "tools/packer/theatre/Traces.h"
#include "tools/packer/theatre/Verbs.h"

#include <algorithm>
#include <cmath>
#include <map>

Act::Act(const Wardrobe& wardrobe, int frames)
    : wardrobe(wardrobe)
    , frames(frames) {}

Role& Act::cast(std::string name, std::string symbol, const Moment& moment) {
    Role& role = add(std::move(name), std::move(symbol), Role::things);
    if (role.move("walk")) role.layer = Role::figures;
    role.from(1, [&](Moment& each) { each = moment; });
    rest(role, 1);
    return role;
}

// The moves are looked up before the symbol is moved away. roles.size() is read before the new
// role counts, so the first role gets 0.
Role& Act::add(std::string name, std::string symbol, int layer) {
    const std::vector<Move>& moves = wardrobe.art.moves(symbol);
    return roles.emplace_back(std::move(name), std::move(symbol), layer, roles.size(), frames,
                              moves);
}

Role* Act::find(std::string_view name, int frame) {
    // Splits at the last colon, so "hero:next:alien" first finds "hero:next" and then the alien
    // nearest to that. If the front part finds nobody, neither does the whole.
    if (const std::size_t colon = name.rfind(':'); colon != name.npos) {
        const Role* const role = find(name.substr(0, colon), frame);
        return role ? findNear(*role, name.substr(colon + 1), frame) : nullptr;
    }
    for (std::size_t slot = 0; slot < slots.size(); ++slot)
        if (name == "slot" + std::to_string(slot + 1)) return slots[slot].first;
    const auto found = std::find_if(roles.rbegin(), roles.rend(),
                                    [&](const Role& role) { return role.name == name; });
    return found == roles.rend() ? nullptr : &*found;
}

Role* Act::findNear(const Role& role, std::string_view where, int frame) {
    static const std::map<std::string_view, int> steps = {
        {"previous", -1}, {"here", 0}, {"next", 1}};
    const auto step = steps.find(where);
    if (step == steps.end()) return findNearest(role, where, frame);
    if (slots.empty()) return nullptr;
    const double x = seen(role, frame).x;
    // Needs slots sorted from left to right. With slots of 0 to 100 and 100 to 200, an x of 100 is
    // already in the second. An x of -5 gives -1, so "next" is the first slot; 250 gives 2, so
    // "previous" is the last one and "here" is nothing.
    const int here = x < slots.front().left
                         ? -1
                         : std::ranges::upper_bound(slots, x, {}, &Slot::right) - slots.begin();
    const int slot = here + step->second;
    return slot >= 0 && slot < std::ssize(slots) ? slots[slot].first : nullptr;
}

Role* Act::findNearest(const Role& role, std::string_view name, int frame) {
    constexpr double upOrDown = 10; // counts so many times as much as along the floor
    const Moment here = seen(role, frame);
    Role* nearest = nullptr;
    double least = INFINITY;
    for (Role& other : roles) {
        if (other.name != name || &other == &role) continue;
        const Moment there = seen(other, frame);
        // Another role 30 along and 5 up counts as 80, so one that is 70 away on the same floor is
        // nearer. Of two equally near, the earlier one stays.
        const double distance = std::abs(there.x - here.x) + upOrDown * std::abs(there.y - here.y);
        if (!there.there || distance >= least) continue;
        least = distance;
        nearest = &other;
    }
    return nearest;
}

// An attachment asks for what is seen of its leader, which may have a leader too, so a chain is
// followed to its end. It must never close into a ring, or these calls would not end.
Moment Act::seen(const Role& role, int frame) const {
    Moment moment = role.at(frame);
    if (holdsSomething(role, frame)) holdOut(role, moment);
    const Attachment* const attachment = attachmentOf(role, frame);
    return attachment ? attachment->placed(moment, frame, *this) : moment;
}

Point Act::placeOf(const Spot& spot, int frame) const {
    const Moment moment = seen(*spot.role, frame);
    const Pose mark = wardrobe.art.mark(spot.role->symbol, spot.mark, std::max(1, moment.shows));
    // The offset is added before the placing, so it is scaled and turned with the role.
    return moment.placing() * Point{mark.x + spot.offset.x, mark.y + spot.offset.y};
}

Rect Act::boxOf(const Role& role, int frame) const {
    const Moment moment = seen(role, frame);
    if (!moment.there || moment.alpha == 0) return {};
    return moment.placing().around(wardrobe.art.bounds(role.symbol, std::max(1, moment.shows)));
}

// Where several hold in one frame, the first in the list counts. The pointer is good only until
// attachments are added or removed.
const Attachment* Act::attachmentOf(const Role& role, int frame) const {
    for (const Attachment& attachment : attachments)
        if (attachment.holds(role, frame)) return &attachment;
    return nullptr;
}

// Climbs from leader to leader, and at each step also by the far spot, whose role may be null. A
// cup on a tray in a waiter's hand keeps to the waiter too.
bool Act::keepsTo(const Role& role, const Role& leader, int frame) const {
    const Attachment* const attachment = attachmentOf(role, frame);
    const auto leadsThere = [&](const Role* next) {
        return next && (next == &leader || keepsTo(*next, leader, frame));
    };
    return attachment && (leadsThere(attachment->leader()) || leadsThere(attachment->farSpot.role));
}

bool Act::holdsSomething(const Role& role, int frame) const {
    return std::ranges::any_of(attachments, [&](const Attachment& attachment) {
        // Looks at the thing's own moment, not at seen(): that would ask for its leader, which is
        // this role, and come back here without end.
        const Role& thing = *attachment.follower;
        return attachment.leader() == &role && attachment.inHand() &&
               attachment.holds(thing, frame) && thing.at(frame).there;
    });
}

void Act::release(Role& role, int frame) {
    for (Attachment& attachment : attachments) {
        if (attachment.follower != &role || attachment.to < frame) continue;
        // Has to be read before the attachment is cut short. One that begins in this very frame
        // did not hold in the frame before, so it is asked for its own first frame instead.
        const Moment last = seen(role, std::max(frame - 1, attachment.from));
        attachment.to = frame - 1;
        // Only the place and the turn are carried over, with the length of a spanning picture or
        // the side that a held thing faces. The role's other values go on as they were.
        role.from(frame, [&](Moment& moment) {
            moment.x = last.x;
            moment.y = last.y;
            moment.rotation = last.rotation;
            if (attachment.kind == Attachment::Kind::Spanning) moment.scaleX = last.scaleX;
            if (attachment.inHand()) face(moment, last.scaleX);
        });
    }
}

void Act::replace(Role& role, Role& next, int frame) {
    next.settled = frame;
    for (int each = frame; each <= frames; ++each) {
        next.at(each) = role.at(each);
        role.at(each).there = false;
    }
    for (Slot& slot : slots)
        if (slot.first == &role) slot.first = &next;
    // The count is taken beforehand because the loop appends to the list, and each attachment is
    // copied because appending may move them all. One from 30 to 90, replaced at 50, stays with
    // the old role until 49 and goes on from 50 to 90 with the next.
    for (std::size_t index = 0, count = attachments.size(); index < count; ++index) {
        Attachment later = attachments[index];
        if (later.to < frame) continue;
        for (Role** who : {&later.follower, &later.spot.role, &later.farSpot.role})
            if (*who == &role) {
                *who = &next;
                later.from = frame;
                attachments[index].to = frame - 1;
            }
        if (attachments[index].to < frame) attachments.push_back(later);
    }
}

void Act::perform(int frame, const Direction& direction) {
    if (!conditionsHold(*this, direction, frame)) return;
    if (frame > rewindPoint) // nobody sets out before it for what comes after it
        for (Role& role : roles) role.settled = std::max(role.settled, rewindPoint);
    // "is" makes a new role even when the name is taken; find() then gives the new one, as it
    // searches from the latest back.
    if (direction.verb == "is") {
        if (direction.words.empty()) direction.fail("a picture");
        summon(direction.role, direction.words[0], direction);
        return;
    }
    Role* const known = find(direction.role, frame);
    // A name that nobody bears is taken as a picture too, so a role can act without being
    // introduced.
    Role& role = known ? *known : summon(direction.role, direction.role, direction);
    // Verbs come first, so a move with the name of a verb is never reached from here.
    if (carryOut(direction.verb, {*this, role, frame, direction})) return;
    const Move* const move = role.move(direction.verb);
    if (!move) direction.fail("a verb or a move of " + role.symbol);
    play(role, frame, *move);
}

// A role that is not on the stage yet waits in the wings.
Role& Act::summon(const std::string& name, const std::string& picture, const Direction& direction) {
    const std::string symbol = wardrobe.symbol(picture);
    if (symbol.empty()) direction.fail("a role or a picture instead of " + picture);
    return cast(name, symbol, {.x = 110, .y = ground});
}

void Act::stir(int frame, std::string_view effect) {
    Role* named = nullptr;
    // Nameless roles are left out because every effect starts with an empty name. If several names
    // fit, the latest role is taken, not the one with the longest name.
    for (Role& role : roles)
        if (!role.name.empty() && role.layer == Role::things && effect.starts_with(role.name))
            named = &role;
    if (named && named->at(frame).there) carryOut("shake", {*this, *named, frame, {}});
}

void Act::finish() {
    const Idling idling(wardrobe.art);
    // Counted before bubbles and the like are added, so that these get no shadows or stars of
    // their own.
    const std::size_t directed = roles.size();
    for (Role& role : roles) {
        idling.holdOn(role);
        const auto busies = [&](const Attachment& attachment) {
            return attachment.leader() == &role && attachment.inHand();
        };
        // Has to be asked before settle(), which clears the attachments. Holding something at any
        // time keeps a figure from pondering for the whole clip.
        if (role.layer >= Role::figures && std::ranges::none_of(attachments, busies))
            idling.ponder(role);
    }
    // Bubbles read the roles' moments directly, so these must already be what is seen.
    settle();
    placeBubbles(*this);
    for (const Trace& trace : traces) lay(*this, trace);
    // Goes by index because add() lengthens the deque, which ends its iterators but leaves the
    // reference to the role good.
    for (std::size_t index = 0; index < directed; ++index) {
        Role& role = roles[index];
        if (role.layer >= Role::figures && role.move("lie"))
            idling.seeStars(role, add("", "stars", role.layer));
        castShadow(*this, role);
    }
}

// Writes into each role what is seen of it, so that nobody has to keep to anybody any more.
void Act::settle() {
    for (Role& role : roles) roll(role, wardrobe.art.bounds(role.symbol));
    // All is worked out before anything is written back. If a leader were overwritten first, its
    // followers would be placed by a moment that already has its own attachment in it, and that
    // would count twice.
    std::vector<std::vector<Moment>> all;
    for (const Role& role : roles) {
        std::vector<Moment>& moments = all.emplace_back();
        for (int frame = 1; frame <= frames; ++frame) moments.push_back(seen(role, frame));
    }
    attachments.clear();
    for (std::size_t index = 0; index < roles.size(); ++index)
        for (int frame = 1; frame <= frames; ++frame)
            roles[index].at(frame) = all[index][frame - 1];
}

std::vector<Part> Act::parts(const Role::SymbolOf& symbolOf) const {
    // Sorts by depth, and keeps parts that share one, where a plain map would hold only one of
    // them.
    std::multimap<double, Part> byDepth;
    for (const Role& role : roles) byDepth.merge(role.parts(symbolOf));
    std::vector<Part> parts;
    for (auto& [depth, part] : byDepth) parts.push_back(std::move(part));
    return parts;
}
