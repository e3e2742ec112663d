#include "tools/packer/theatre/Act.h"

#include "tools/packer/theatre/Idling.h"
#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Verbs.h"

#include <algorithm>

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

Role& Act::add(std::string name, std::string symbol, int layer) {
    const std::vector<Move>& moves = wardrobe.art.moves(symbol);
    return roles.emplace_back(std::move(name), std::move(symbol), layer, frames, moves);
}

Role* Act::find(std::string_view name) {
    if (const auto known = nicknames.find(name); known != nicknames.end()) name = known->second;
    const auto found = std::find_if(roles.rbegin(), roles.rend(),
                                    [&](const Role& role) { return role.name == name; });
    return found == roles.rend() ? nullptr : &*found;
}

double Act::whereabouts(const Role& role, int frame) const {
    for (const Attachment& attachment : attachments)
        if (attachment.holds(role, frame))
            return whereabouts(*attachment.leader, frame) + attachment.dx;
    return role.at(frame).x;
}

void Act::release(Role& role, int frame) {
    for (Attachment& attachment : attachments) {
        if (attachment.follower != &role || attachment.to < frame) continue;
        attachment.to = frame - 1;
        attachment.keep(wardrobe.art);
        const Moment last = role.at(frame - 1);
        role.from(frame, [&](Moment& moment) {
            moment.x = last.x;
            moment.y = last.y;
            moment.rotation = last.rotation;
        });
    }
}

void Act::perform(int frame, const Direction& direction) {
    if (direction.verb == "is") {
        if (direction.words.empty()) direction.fail("a picture");
        summon(direction.role, direction.words[0], direction);
        return;
    }
    Role* const known = find(direction.role);
    Role& role = known ? *known : summon(direction.role, direction.role, direction);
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
    for (Role& role : roles)
        if (!role.name.empty() && role.layer == Role::things && effect.starts_with(role.name))
            named = &role;
    if (named && named->at(frame).there) carryOut("shake", {*this, *named, frame, {}});
}

std::vector<Part> Act::parts() {
    fillPauses();
    for (const Attachment& attachment : attachments) attachment.keep(wardrobe.art);
    std::vector<const Role*> order;
    for (const Role& role : roles) order.push_back(&role);
    std::ranges::stable_sort(order, {}, &Role::layer);
    std::vector<Part> parts;
    for (const Role* role : order) std::ranges::move(role->parts(), std::back_inserter(parts));
    return parts;
}

void Act::fillPauses() {
    const Idling idling(wardrobe.art);
    const auto busy = [&](const Role& role) {
        return std::ranges::any_of(attachments, [&](const Attachment& attachment) {
            return attachment.leader == &role && attachment.mark == "hand";
        });
    };
    for (std::size_t index = 0, count = roles.size(); index < count; ++index) {
        Role& role = roles[index];
        if (role.layer < Role::figures || role.layer >= Role::bubbles) continue;
        if (!busy(role)) idling.ponder(role);
        if (role.move("lie")) idling.seeStars(role, add("", "stars", role.layer));
    }
}
