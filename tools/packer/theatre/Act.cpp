#include "tools/packer/theatre/Act.h"

#include "tools/packer/theatre/Idling.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr double ground = 1100; // where figures stand when nobody says otherwise
constexpr double stride = 160;  // how far a walk carries whose recipe doesn't say
constexpr double strolling = 9; // units a frame, for who is only told where to go
constexpr double running = 15;  // units a frame from which a figure runs
constexpr int soundOfAStep = 7; // frames before and after a step in which the feet move
constexpr int portalOpens = 14; // frames
constexpr int bubbleStays = 40;
constexpr double edge = 10; // of the stage, where no bubble goes

enum Layer { backdrops = -1, things, portals, figures, foremost, bubbles = 1000 };

double arc(double way) {
    return std::sin(way * std::numbers::pi);
}

void face(Moment& moment, double direction) {
    if (direction != 0) moment.scaleX = std::copysign(moment.scaleX, direction);
}

void scale(Moment& moment, double size) {
    moment.scaleX *= size;
    moment.scaleY *= size;
}

} // namespace

const std::map<std::string, Act::Verb, std::less<>> Act::verbs = {
    {"at", &Act::at},           {"to", &Act::to},           {"reach", &Act::reach},
    {"glides", &Act::glides},   {"like", &Act::like},       {"step", &Act::step},
    {"by", &Act::by},           {"alone", &Act::alone},     {"looks", &Act::looks},
    {"says", &Act::says},       {"shows", &Act::shows},     {"swell", &Act::swell},
    {"plays", &Act::plays},     {"shrink", &Act::shrink},   {"appear", &Act::appear},
    {"vanish", &Act::vanish},   {"enter", &Act::enter},     {"leave", &Act::leave},
    {"flies", &Act::flies},     {"drop", &Act::drop},       {"hop", &Act::hop},
    {"topple", &Act::topple},   {"spin", &Act::spin},       {"grow", &Act::grow},
    {"size", &Act::size},       {"turn", &Act::turn},       {"shake", &Act::shake},
    {"becomes", &Act::becomes}, {"behind", &Act::behind},   {"front", &Act::front},
    {"lands", &Act::lands},     {"circles", &Act::circles}, {"visit", &Act::visit},
};

Act::Act(const Wardrobe& wardrobe, int frames)
    : wardrobe(wardrobe)
    , art(wardrobe.art)
    , frames(frames) {}

Role& Act::cast(std::string name, std::string symbol, const Moment& moment) {
    Role& role = roles.emplace_back(std::move(name), std::move(symbol), things, frames);
    if (move(role, "walk")) role.layer = figures;
    role.from(1, [&](Moment& each) { each = moment; });
    rest(role, 1);
    return role;
}

void Act::perform(int frame, const Direction& direction) {
    if (direction.verb == "is") {
        if (direction.words.empty()) direction.fail("a picture");
        summon(direction.role, direction.words[0], direction);
        return;
    }
    Role* known = find(direction.role);
    Role& role = known ? *known : summon(direction.role, direction.role, direction);
    if (const auto verb = verbs.find(direction.verb); verb != verbs.end()) {
        (this->*verb->second)(role, frame, direction);
    } else if (const Move* move = this->move(role, direction.verb)) {
        play(role, frame, *move);
    } else {
        direction.fail("a verb or a move of " + role.symbol);
    }
}

void Act::stir(int frame, std::string_view effect) {
    Role* named = nullptr;
    for (Role& role : roles)
        if (!role.name.empty() && role.layer == things && effect.starts_with(role.name))
            named = &role;
    if (named && named->at(frame).there) shake(*named, frame, {});
}

// The latest of that name: a thing that has become something else is what it is now.
Role* Act::find(std::string_view name) {
    if (const auto known = nicknames.find(name); known != nicknames.end()) name = known->second;
    const auto found = std::find_if(roles.rbegin(), roles.rend(),
                                    [&](const Role& role) { return role.name == name; });
    return found == roles.rend() ? nullptr : &*found;
}

// A role that is not on the stage yet waits in the wings.
Role& Act::summon(const std::string& name, const std::string& picture, const Direction& direction) {
    const std::string symbol = wardrobe.symbol(picture);
    if (symbol.empty()) direction.fail("a role or a picture instead of " + picture);
    Moment wings;
    wings.x = 110;
    wings.y = ground;
    return cast(name, symbol, wings);
}

Act::Target Act::target(const Role& role, int frame, const Direction& direction) {
    Target target{role.at(frame).x, role.at(frame).y, 0};
    const auto& words = direction.words;
    std::size_t next = 0;
    if (next < words.size() && words[next] != "in")
        target.x = place(words[next++], frame, direction);
    if (next < words.size() && words[next] != "in") target.y = direction.number(next++, 0);
    if (next < words.size()) {
        if (words[next] != "in" || next + 1 == words.size())
            direction.fail("in and a number of frames");
        target.frames = std::max(1, static_cast<int>(direction.number(next + 1, 0)));
    }
    return target;
}

double Act::place(const std::string& word, int frame, const Direction& direction) {
    if (const Role* there = find(word)) return whereabouts(*there, frame);
    const auto sign = word.find_last_of("+-");
    const Role* there = nullptr;
    if (sign != std::string::npos && sign > 0) there = find(std::string_view(word).substr(0, sign));
    try {
        return (there ? whereabouts(*there, frame) : 0) +
               std::stod(there ? word.substr(sign) : word);
    } catch (const std::logic_error&) {
        direction.fail("a place instead of \"" + word + "\"");
    }
}

// Who keeps to another is where that one is.
double Act::whereabouts(const Role& role, int frame) const {
    for (const Bond& bond : bonds)
        if (bond.follower == &role && frame >= bond.from && frame <= bond.to)
            return whereabouts(*bond.leader, frame) + bond.dx;
    return role.at(frame).x;
}

const Move* Act::move(const Role& role, std::string_view name) const {
    for (const Move& move : art.moves(role.symbol))
        if (move.name == name) return &move;
    return nullptr;
}

// Stands and breathes; a thing stays as it is.
void Act::rest(Role& role, int frame) {
    if (const Move* stand = move(role, "stand")) play(role, frame, *stand);
}

void Act::play(Role& role, int frame, const Move& move) {
    const int length = move.to - move.from + 1;
    for (int next = frame; next <= frames; ++next) {
        const int into = next - frame;
        role.at(next).shows = move.from + (move.loops ? into % length : std::min(into, length - 1));
    }
    if (move.loops || frame + length > frames) return;
    const Move* then = this->move(role, move.name == "fall" ? "lie" : "stand");
    if (then) play(role, frame + length, *then);
}

// Gets to the target in the frames given, and rests in those between and after them.
void Act::walk(Role& role, const std::vector<int>& when, const Target& target) {
    if (when.empty()) return;
    const Moment start = role.at(when.front() - 1);
    const double dx = target.x - start.x, dy = target.y - start.y, way = std::hypot(dx, dy);
    const bool upright = std::abs(dy) > std::abs(dx);
    const Move* gait = move(role, upright ? "climb" : way / when.size() > running ? "run" : "walk");
    if (!gait) gait = move(role, "walk");
    const double round = gait && gait->carries > 0 ? gait->carries : stride;

    role.from(when.front(), [&](Moment& moment) { face(moment, dx); });
    for (std::size_t step = 0; step < when.size(); ++step) {
        const double part = double(step + 1) / when.size();
        const int next = step + 1 < when.size() ? when[step + 1] : frames + 1;
        role.during(when[step], next - 1, [&](Moment& moment, double) {
            moment.x = start.x + dx * part;
            moment.y = start.y + dy * part;
        });
        if (next > when[step] + 1) rest(role, when[step] + 1);
        if (!gait) continue;
        const double phase = std::fmod(way * part / round, 1);
        role.at(when[step]).shows = gait->from + int(phase * (gait->to - gait->from + 1));
    }
    settled[&role] = when.back();
}

void Act::at(Role& role, int frame, const Direction& direction) {
    const Target target = this->target(role, frame, direction);
    role.from(frame, [&](Moment& moment) {
        moment.there = true;
        moment.x = target.x;
        moment.y = target.y;
    });
    rest(role, frame);
    settled[&role] = frame;
}

void Act::to(Role& role, int frame, const Direction& direction) {
    Target target = this->target(role, frame, direction);
    const double way = std::hypot(target.x - role.at(frame).x, target.y - role.at(frame).y);
    if (!target.frames) target.frames = std::max(1, int(way / strolling));
    std::vector<int> when;
    for (int each = frame; each < frame + target.frames && each <= frames; ++each)
        when.push_back(each);
    walk(role, when, target);
}

void Act::reach(Role& role, int frame, const Direction& direction) {
    const Target target = this->target(role, frame, direction);
    std::vector<int> when;
    const auto heard = [&](int each) {
        return std::any_of(steps[&role].begin(), steps[&role].end(),
                           [&](int step) { return std::abs(step - each) <= soundOfAStep; });
    };
    for (int each = settled[&role] + 1; each <= frame; ++each)
        if (heard(each)) when.push_back(each);
    if (when.empty())
        for (int each = std::max(settled[&role] + 1, frame - 15); each <= frame; ++each)
            when.push_back(each);
    walk(role, when, target);
}

void Act::glides(Role& role, int frame, const Direction& direction) {
    const Target target = this->target(role, frame, direction);
    const Moment start = role.at(frame);
    const double distance = std::hypot(target.x - start.x, target.y - start.y);
    const int length = target.frames ? target.frames : std::max(1, int(distance / strolling));
    role.from(frame, [&](Moment& moment) {
        moment.x = target.x;
        moment.y = target.y;
    });
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        moment.x = std::lerp(start.x, target.x, way);
        moment.y = std::lerp(start.y, target.y, way);
    });
    settled[&role] = frame + length - 1;
}

void Act::visit(Role& role, int frame, const Direction& direction) {
    const std::string place = direction.words.empty() ? "" : direction.words[0];
    if (visited.emplace(&role, place).second) reach(role, frame, direction);
}

void Act::step(Role& role, int frame, const Direction&) {
    steps[&role].push_back(frame);
}

void Act::by(Role& role, int frame, const Direction& direction) {
    Role* leader = direction.words.empty() ? nullptr : find(direction.words[0]);
    if (!leader) direction.fail("whose side to keep to");
    alone(role, frame, direction);
    const bool marked = direction.words.size() % 2 == 0;
    bonds.push_back({&role, leader, marked ? direction.words[1] : "",
                     direction.number(marked ? 2 : 1, 0), direction.number(marked ? 3 : 2, 0),
                     frame, frames});
    role.from(frame, [](Moment& moment) { moment.there = true; });
    role.layer = std::max(role.layer, leader->layer); // what he holds is in front of him
}

void Act::like(Role& role, int frame, const Direction& direction) {
    by(role, frame, direction);
    bonds.back().alike = true;
}

void Act::alone(Role& role, int frame, const Direction&) {
    for (Bond& bond : bonds) {
        if (bond.follower != &role || bond.to < frame) continue;
        bond.to = frame - 1;
        keep(bond);
        const Moment last = role.at(frame - 1);
        role.from(frame, [&](Moment& moment) {
            moment.x = last.x;
            moment.y = last.y;
            moment.rotation = last.rotation;
        });
    }
}

void Act::looks(Role& role, int frame, const Direction& direction) {
    const bool left = !direction.words.empty() && direction.words[0] == "left";
    role.from(frame, [&](Moment& moment) { face(moment, left ? -1 : 1); });
}

void Act::says(Role& role, int frame, const Direction& direction) {
    const std::string symbol =
        "bubble/" + (direction.words.empty() ? std::string() : direction.words[0]);
    if (!art.has(symbol)) direction.fail("a face that there is a bubble with");
    if (!role.at(frame).there) return;
    Role& bubble = roles.emplace_back("", symbol, bubbles, frames);
    bubble.during(frame, frame + bubbleStays, [&](Moment& moment, double way) {
        moment.there = true;
        scale(moment, std::min({1., way * 8, (1 - way) * 10 + 0.1}));
    });
    for (Bond& bond : bonds) // one thought at a time
        if (bond.leader == &role && bond.follower->layer == bubbles)
            bond.follower->from(frame, [](Moment& moment) { moment.there = false; });
    bonds.push_back({&bubble, &role, "mouth", 0, 0, frame, frame + bubbleStays});
}

void Act::shows(Role& role, int frame, const Direction& direction) {
    const Timeline* timeline = art.timeline(role.symbol);
    if (timeline && !direction.words.empty())
        for (const Label& label : timeline->labels)
            if (label.name == direction.words[0])
                return role.from(frame, [&](Moment& moment) { moment.shows = label.frame; });
    direction.fail("a label that " + role.symbol + " has");
}

void Act::plays(Role& role, int frame, const Direction&) {
    const Timeline* timeline = art.timeline(role.symbol);
    const Move all{.name = "", .from = 1, .to = timeline ? timeline->frames : 1, .loops = true};
    play(role, frame, all);
}

void Act::appear(Role& role, int frame, const Direction& direction) {
    const int length = std::max(1, target(role, frame, direction).frames);
    role.from(frame, [](Moment& moment) { moment.there = true; });
    role.during(frame, frame + length - 1, [](Moment& moment, double way) { moment.alpha = way; });
}

void Act::vanish(Role& role, int frame, const Direction& direction) {
    const int length = target(role, frame, direction).frames;
    role.during(frame, frame + length - 1,
                [](Moment& moment, double way) { moment.alpha *= 1 - way; });
    role.from(frame + length, [](Moment& moment) { moment.there = false; });
}

void Act::swell(Role& role, int frame, const Direction& direction) {
    const int length = std::max(1, target(role, frame, direction).frames);
    role.from(frame, [](Moment& moment) { moment.there = true; });
    role.during(frame, frame + length - 1, [](Moment& moment, double way) { scale(moment, way); });
}

void Act::shrink(Role& role, int frame, const Direction& direction) {
    const int length = target(role, frame, direction).frames;
    role.during(frame, frame + length - 1,
                [](Moment& moment, double way) { scale(moment, 1 - way); });
    role.from(frame + length, [](Moment& moment) { moment.there = false; });
}

void Act::openPortal(const Role& traveller, int frame, int from, int to) {
    const Moment place = traveller.at(frame);
    const auto near = [&](const Role& role) {
        const Moment& there = role.at(from);
        return role.name == "portal" && there.there && std::abs(there.x - place.x) < 150;
    };
    if (std::any_of(roles.begin(), roles.end(), near)) return;
    Role& portal = roles.emplace_back("", "portal", traveller.layer + portals - figures, frames);
    const auto size = [](Moment& moment, double way) {
        moment.scaleX = way * way * (3 - 2 * way);
        moment.scaleY = 0.4 + 0.6 * way;
    };
    portal.during(from - portalOpens, to + portalOpens, [&](Moment& moment, double) {
        moment.there = true;
        moment.x = place.x;
        moment.y = place.y;
    });
    portal.during(from - portalOpens, from - 1, size);
    portal.during(to + 1, to + portalOpens,
                  [&](Moment& moment, double way) { size(moment, 1 - way); });
}

void Act::enter(Role& role, int frame, const Direction& direction) {
    at(role, frame, direction);
    role.during(1, frame - 1, [](Moment& moment, double) { moment.there = false; });
    openPortal(role, frame, frame, frame + 24);
    role.during(frame, frame + 9, [](Moment& moment, double way) {
        scale(moment, 0.3 + 0.7 * way);
        moment.alpha = std::min(1., way * 2);
    });
}

// Lets go of all things in its hands. Beyond a portal somebody else's are waiting.
void Act::layDown(const Role& role, int frame) {
    for (std::size_t bond = 0; bond < bonds.size(); ++bond) {
        Role& thing = *bonds[bond].follower;
        const bool held = bonds[bond].leader == &role && bonds[bond].to >= frame &&
                          bonds[bond].mark == "hand" && !move(thing, "walk");
        if (!held) continue;
        alone(thing, frame, {});
        fall(thing, frame, role.at(frame).y);
    }
}

void Act::leave(Role& role, int frame, const Direction& direction) {
    if (!role.at(frame).there) return;
    Direction way = direction;
    if (const Role* portal = find("portal");
        way.words.empty() && portal && portal->at(frame).there) {
        way.words = {"portal"};
    } else if (way.words.empty()) {
        const double ahead = std::copysign(240, role.at(frame).scaleX);
        way.words = {std::to_string(role.at(frame).x + ahead)};
    }
    reach(role, frame, way);
    layDown(role, frame);
    openPortal(role, frame, frame - 30, frame + 12);
    role.during(frame, frame + 10, [](Moment& moment, double way) {
        scale(moment, 1 - 0.7 * way);
        moment.alpha = std::min(1., 2 - 2 * way);
    });
    role.from(frame + 11, [](Moment& moment) { moment.there = false; });
}

void Act::flies(Role& role, int frame, const Direction& direction) {
    const Target target = this->target(role, frame, direction);
    fly(role, frame, target.frames ? target.frames : 20, target);
}

void Act::lands(Role& role, int frame, const Direction& direction) {
    const Target target = this->target(role, frame, direction);
    const int since = std::clamp(frame - settled[&role], 1, 20);
    const int length = std::min(target.frames ? target.frames : since, frame);
    fly(role, frame - length + 1, length, target);
}

void Act::fly(Role& role, int frame, int length, const Target& target) {
    const Moment start = role.at(frame);
    const double height = 60 + std::abs(target.x - start.x) / 4;
    role.from(frame, [&](Moment& moment) {
        moment.there = true;
        moment.x = target.x;
        moment.y = target.y;
    });
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        moment.x = std::lerp(start.x, target.x, way);
        moment.y = std::lerp(start.y, target.y, way) - height * arc(way);
    });
    settled[&role] = frame + length - 1;
}

void Act::circles(Role& role, int frame, const Direction& direction) {
    const Target centre = target(role, frame, direction);
    const int length = centre.frames ? centre.frames : 40;
    role.during(frame, frame + length - 1, [&](Moment& moment, double way) {
        const double angle = 2 * std::numbers::pi * way;
        const double dx = moment.x - centre.x, dy = moment.y - centre.y;
        moment.x = centre.x + dx * std::cos(angle) + dy * std::sin(angle);
        moment.y = centre.y + dy * std::cos(angle) - dx * std::sin(angle);
        moment.rotation -= 360 * way;
    });
}

void Act::drop(Role& role, int frame, const Direction& direction) {
    fall(role, frame, direction.number(0, ground));
}

void Act::fall(Role& role, int frame, double to) {
    const double from = role.at(frame).y;
    role.from(frame, [&](Moment& moment) { moment.y = to; });
    role.during(frame, frame + 9,
                [&](Moment& moment, double way) { moment.y = std::lerp(from, to, way * way); });
}

void Act::hop(Role& role, int frame, const Direction& direction) {
    const double height = direction.number(0, 90);
    role.during(frame, frame + 11,
                [&](Moment& moment, double way) { moment.y -= height * arc(way); });
}

void Act::topple(Role& role, int frame, const Direction& direction) {
    const double angle = direction.number(0, 90);
    role.from(frame, [&](Moment& moment) { moment.rotation += angle; });
    role.during(frame, frame + 11,
                [&](Moment& moment, double way) { moment.rotation -= angle * (1 - way * way); });
}

void Act::spin(Role& role, int frame, const Direction& direction) {
    const double rounds = direction.number(0, 1);
    role.during(frame, frame + int(20 * std::abs(rounds)) - 1,
                [&](Moment& moment, double way) { moment.rotation += 360 * rounds * way; });
}

void Act::size(Role& role, int frame, const Direction& direction) {
    const double size = direction.number(0, 1);
    role.from(frame, [&](Moment& moment) {
        moment.scaleX = std::copysign(size, moment.scaleX);
        moment.scaleY = size;
    });
}

void Act::turn(Role& role, int frame, const Direction& direction) {
    const double degrees = direction.number(0, 0);
    role.from(frame, [&](Moment& moment) { moment.rotation = degrees; });
}

void Act::grow(Role& role, int frame, const Direction& direction) {
    const double size = direction.number(0, 1.3);
    role.from(frame, [&](Moment& moment) { scale(moment, size); });
    role.during(frame, frame + 11,
                [&](Moment& moment, double way) { scale(moment, std::lerp(1 / size, 1, way)); });
}

void Act::shake(Role& role, int frame, const Direction&) {
    role.during(frame, frame + 15, [](Moment& moment, double way) {
        moment.rotation += 5 * (1 - way) * std::sin(way * 6 * std::numbers::pi);
    });
}

void Act::becomes(Role& role, int frame, const Direction& direction) {
    const std::string symbol =
        direction.words.empty() ? std::string() : wardrobe.symbol(direction.words[0]);
    if (symbol.empty()) direction.fail("a picture");
    const std::vector<Moment> future = role.since(frame);
    role.from(frame, [](Moment& moment) { moment.there = false; });
    Role& next = roles.emplace_back(role.name, symbol, role.layer, frames);
    settled[&next] = frame;
    for (const Moment& moment : future) next.at(frame++) = moment;
}

void Act::behind(Role& role, int, const Direction&) {
    role.layer = backdrops;
}

void Act::front(Role& role, int, const Direction&) {
    int highest = foremost;
    for (const Role& other : roles)
        if (other.layer < bubbles) highest = std::max(highest, other.layer + 1);
    role.layer = highest;
}

void Act::keep(const Bond& bond) {
    for (int frame = bond.from; frame <= std::min(bond.to, frames); ++frame) {
        const Moment& leader = bond.leader->at(frame);
        Moment& follower = bond.follower->at(frame);
        const bool there = follower.there && leader.there;
        if (bond.alike) {
            follower = leader;
            follower.there = there;
            follower.x += bond.dx;
            follower.y += bond.dy;
            continue;
        }
        follower.there = there;
        const Pose held = bond.mark.empty()
                              ? Pose{}
                              : art.mark(bond.leader->symbol, bond.mark, std::max(1, leader.shows));
        const double dx = (held.x + bond.dx) * leader.scaleX;
        const double dy = (held.y + bond.dy) * leader.scaleY;
        const bool isBubble = bond.follower->layer == bubbles;
        const double turned = leader.rotation * std::numbers::pi / 180;
        follower.x = leader.x + dx * std::cos(turned) - dy * std::sin(turned);
        follower.y = leader.y + dx * std::sin(turned) + dy * std::cos(turned);
        if (!isBubble) follower.rotation += leader.rotation;
        if (isBubble) keepInSight(*bond.follower, follower);
    }
}

// A bubble that would go over the stage's upper edge hangs lower, beside who speaks; one that would
// go over its right edge opens to the left. Who has left the stage can still be heard at its edge.
void Act::keepInSight(const Role& bubble, Moment& moment) {
    const Rect area = art.bounds(bubble.symbol);
    if (const double missing = edge - area.y - moment.y; missing > 0) {
        moment.x += missing / 2;
        moment.y += missing;
    }
    moment.y = std::min(moment.y, stageHeight - edge - area.bottom());
    moment.x = std::clamp(moment.x, edge - area.x, stageWidth - edge + area.x);
    if (moment.x + area.right() > stageWidth) moment.scaleX *= -1;
}

void Act::fillPauses() {
    const Idling idling(art);
    const auto busy = [&](const Role& role) {
        return std::ranges::any_of(
            bonds, [&](const Bond& bond) { return bond.leader == &role && bond.mark == "hand"; });
    };
    for (std::size_t index = 0, count = roles.size(); index < count; ++index) {
        Role& role = roles[index];
        if (role.layer < figures || role.layer >= bubbles) continue;
        if (!busy(role)) idling.ponder(role);
        idling.seeStars(role, roles.emplace_back("", "stars", role.layer, frames));
    }
}

std::vector<Part> Act::parts() {
    fillPauses();
    for (const Bond& bond : bonds) keep(bond);
    std::vector<const Role*> order;
    for (const Role& role : roles) order.push_back(&role);
    std::stable_sort(order.begin(), order.end(),
                     [](const Role* a, const Role* b) { return a->layer < b->layer; });
    std::vector<Part> parts;
    for (const Role* role : order)
        for (Part& part : role->parts()) parts.push_back(std::move(part));
    return parts;
}
