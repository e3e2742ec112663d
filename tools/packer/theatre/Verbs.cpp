#include "tools/packer/theatre/Verbs.h"

#include "tools/packer/theatre/Motions.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int portalOpens = 14; // frames
constexpr int bubbleStays = 40;

// Where a direction sends a role, and in how many frames if it says so.
struct Target : Point {
    int frames = 0;
};

// "900", "door" or "door-80".
double readPlace(const std::string& word, const Task& task) {
    const auto& [act, role, frame, direction] = task;
    if (const Role* there = act.find(word)) return act.whereabouts(*there, frame);
    const std::size_t sign = std::min(word.find_last_of("+-"), word.size());
    const Role* const there = sign > 0 ? act.find(word.substr(0, sign)) : nullptr;
    const std::optional<double> number = toNumber(there ? word.substr(sign) : word);
    if (!number) direction.fail("a place instead of \"" + word + "\"");
    return (there ? act.whereabouts(*there, frame) : 0) + *number;
}

// [PLACE [Y]] [in FRAMES]; without a place it is where the role stands.
Target targetOf(const Task& task) {
    const auto& words = task.direction.words;
    const Moment& start = task.role.at(task.frame);
    Target target{{start.x, start.y}};
    std::size_t next = 0;
    if (next < words.size() && words[next] != "in") target.x = readPlace(words[next++], task);
    if (next < words.size() && words[next] != "in") target.y = task.direction.number(next++, 0);
    if (next == words.size()) return target;
    if (words[next] != "in" || next + 1 == words.size())
        task.direction.fail("in and a number of frames");
    target.frames = std::max(1, static_cast<int>(task.direction.number(next + 1, 0)));
    return target;
}

// The only word of a direction such as "says happy"; empty without one.
std::string wordOf(const Direction& direction) {
    return direction.words.empty() ? std::string() : direction.words[0];
}

// From one place to another.

void at(const Task& task) {
    const Target target = targetOf(task);
    task.role.from(task.frame, [&](Moment& moment) {
        moment.there = true;
        moment.x = target.x;
        moment.y = target.y;
    });
    rest(task.role, task.frame);
    task.role.settled = task.frame;
}

int lengthOf(const Target& target, const Task& task) {
    return target.frames ? target.frames : framesFor(task.role, task.frame, target);
}

void to(const Task& task) {
    const Target target = targetOf(task);
    const int end = std::min(task.frame + lengthOf(target, task), task.act.frames + 1);
    std::vector<int> when;
    for (int each = task.frame; each < end; ++each) when.push_back(each);
    walk(task.role, when, target);
}

void reach(const Task& task) {
    arrive(task.role, task.frame, targetOf(task));
}

void visit(const Task& task) {
    if (task.role.visited.insert(wordOf(task.direction)).second) reach(task);
}

void step(const Task& task) {
    task.role.steps.push_back(task.frame);
}

void glides(const Task& task) {
    const Target target = targetOf(task);
    glide(task.role, task.frame, lengthOf(target, task), target);
}

void flies(const Task& task) {
    const Target target = targetOf(task);
    fly(task.role, task.frame, target.frames ? target.frames : 20, target);
}

void lands(const Task& task) {
    const Target target = targetOf(task);
    const int since = std::clamp(task.frame - task.role.settled, 1, 20);
    const int length = std::min(target.frames ? target.frames : since, task.frame);
    fly(task.role, task.frame - length + 1, length, target);
}

void circles(const Task& task) {
    const Target centre = targetOf(task);
    const int length = centre.frames ? centre.frames : 40;
    task.role.during(task.frame, task.frame + length - 1, [&](Moment& moment, double way) {
        const double angle = 2 * std::numbers::pi * way;
        const double dx = moment.x - centre.x, dy = moment.y - centre.y;
        moment.x = centre.x + dx * std::cos(angle) + dy * std::sin(angle);
        moment.y = centre.y + dy * std::cos(angle) - dx * std::sin(angle);
        moment.rotation -= 360 * way;
    });
}

void drop(const Task& task) {
    fall(task.role, task.frame, task.direction.number(0, ground));
}

// With others.

void alone(const Task& task) {
    task.act.release(task.role, task.frame);
}

void keepTo(const Task& task, bool alike) {
    const auto& [act, role, frame, direction] = task;
    Role* const leader = direction.words.empty() ? nullptr : act.find(direction.words[0]);
    if (!leader) direction.fail("whose side to keep to");
    const bool marked = direction.words.size() % 2 == 0;
    const std::string mark = marked ? direction.words[1] : "";
    if (marked && !act.wardrobe.art.hasMark(leader->symbol, mark))
        direction.fail("a mark of " + leader->symbol + " instead of " + mark);
    act.release(role, frame);
    act.attachments.push_back({&role, leader, mark, direction.number(marked ? 2 : 1, 0),
                               direction.number(marked ? 3 : 2, 0), frame, act.frames, alike});
    role.from(frame, [](Moment& moment) { moment.there = true; });
    role.layer = std::max(role.layer, leader->layer); // what he holds is in front of him
}

void by(const Task& task) {
    keepTo(task, false);
}

void like(const Task& task) {
    keepTo(task, true);
}

// What it shows.

void looks(const Task& task) {
    const bool left = wordOf(task.direction) == "left";
    task.role.from(task.frame, [&](Moment& moment) { face(moment, left ? -1 : 1); });
}

void says(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    const std::string symbol = "bubble/" + wordOf(direction);
    if (!act.wardrobe.art.has(symbol)) direction.fail("a face that there is a bubble with");
    if (!role.at(frame).there) return;
    Role& bubble = act.add("", symbol, Role::bubbles);
    bubble.during(frame, frame + bubbleStays, [&](Moment& moment, double way) {
        moment.there = true;
        scale(moment, std::min({1., way * 8, (1 - way) * 10 + 0.1}));
    });
    for (const Attachment& attachment : act.attachments) // one thought at a time
        if (attachment.leader == &role && attachment.follower->layer == Role::bubbles)
            attachment.follower->from(frame, [](Moment& moment) { moment.there = false; });
    Art& art = act.wardrobe.art; // a mouth that nobody has marked is taken to be high up
    const double up = art.hasMark(role.symbol, "mouth") ? 0 : art.bounds(role.symbol).y * 0.7;
    act.attachments.push_back({&bubble, &role, "mouth", 0, up, frame, frame + bubbleStays});
}

void shows(const Task& task) {
    const std::string& symbol = task.role.symbol;
    const std::optional<int> frame = task.act.wardrobe.art.frame(symbol, wordOf(task.direction));
    if (!frame) task.direction.fail("a label that " + symbol + " has");
    task.role.from(task.frame, [&](Moment& moment) { moment.shows = *frame; });
}

void plays(const Task& task) {
    const Timeline* const timeline = task.act.wardrobe.art.timeline(task.role.symbol);
    play(task.role, task.frame, {.to = timeline ? timeline->frames : 1, .loops = true});
}

void becomes(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    const std::string symbol = act.wardrobe.symbol(wordOf(direction));
    if (symbol.empty()) direction.fail("a picture");
    Role& next = act.add(role.name, symbol, role.layer);
    next.settled = frame;
    for (int each = frame; each <= act.frames; ++each) {
        next.at(each) = role.at(each);
        role.at(each).there = false;
    }
}

// Coming and going.

using Look = std::function<void(Moment&, double way)>;

void come(const Task& task, const Look& look) {
    const int length = std::max(1, targetOf(task).frames);
    task.role.from(task.frame, [](Moment& moment) { moment.there = true; });
    task.role.during(task.frame, task.frame + length - 1, look);
}

void go(const Task& task, const Look& look) {
    const int length = targetOf(task).frames;
    task.role.during(task.frame, task.frame + length - 1, look);
    task.role.from(task.frame + length, [](Moment& moment) { moment.there = false; });
}

void appear(const Task& task) {
    come(task, [](Moment& moment, double way) { moment.alpha = way; });
}

void vanish(const Task& task) {
    go(task, [](Moment& moment, double way) { moment.alpha *= 1 - way; });
}

void swell(const Task& task) {
    come(task, [](Moment& moment, double way) { scale(moment, way); });
}

void shrink(const Task& task) {
    go(task, [](Moment& moment, double way) { scale(moment, 1 - way); });
}

// Behind the one who travels, unless a portal stands there already.
void openPortal(const Task& task, int from, int to) {
    const Moment place = task.role.at(task.frame);
    const auto near = [&](const Role& role) {
        const Moment& there = role.at(from);
        return role.name == "portal" && there.there && std::abs(there.x - place.x) < 150;
    };
    if (std::ranges::any_of(task.act.roles, near)) return;
    Role& portal = task.act.add("", "portal", task.role.layer + Role::portals - Role::figures);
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

void enter(const Task& task) {
    at(task);
    task.role.during(1, task.frame - 1, [](Moment& moment, double) { moment.there = false; });
    openPortal(task, task.frame, task.frame + 24);
    task.role.during(task.frame, task.frame + 9, [](Moment& moment, double way) {
        scale(moment, 0.3 + 0.7 * way);
        moment.alpha = std::min(1., way * 2);
    });
}

// Lets go of all things in its hands. Beyond a portal somebody else's are waiting.
void layDown(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    for (const Attachment& attachment : act.attachments) {
        if (attachment.leader != &role || attachment.to < frame || attachment.mark != "hand")
            continue;
        Role& thing = *attachment.follower;
        if (thing.move("walk")) continue;
        act.release(thing, frame);
        fall(thing, frame, role.at(frame).y);
    }
}

// Where the direction says, or through the portal that is there, or a little ahead.
Point wayOut(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    Point way = targetOf(task);
    if (!direction.words.empty()) return way;
    const Role* const portal = act.find("portal");
    way.x = portal && portal->at(frame).there ? act.whereabouts(*portal, frame)
                                              : way.x + std::copysign(240, role.at(frame).scaleX);
    return way;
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

// On the spot.

void hop(const Task& task) {
    const double height = task.direction.number(0, 90);
    task.role.during(task.frame, task.frame + 11,
                     [&](Moment& moment, double way) { moment.y -= height * arc(way); });
}

void topple(const Task& task) {
    const double angle = task.direction.number(0, 90);
    task.role.from(task.frame, [&](Moment& moment) { moment.rotation += angle; });
    task.role.during(task.frame, task.frame + 11, [&](Moment& moment, double way) {
        moment.rotation -= angle * (1 - way * way);
    });
}

void spin(const Task& task) {
    const double rounds = task.direction.number(0, 1);
    task.role.during(task.frame, task.frame + int(20 * std::abs(rounds)) - 1,
                     [&](Moment& moment, double way) { moment.rotation += 360 * rounds * way; });
}

void size(const Task& task) {
    const double size = task.direction.number(0, 1);
    task.role.from(task.frame, [&](Moment& moment) {
        moment.scaleX = std::copysign(size, moment.scaleX);
        moment.scaleY = size;
    });
}

void turn(const Task& task) {
    const double degrees = task.direction.number(0, 0);
    task.role.from(task.frame, [&](Moment& moment) { moment.rotation = degrees; });
}

void grow(const Task& task) {
    const double size = task.direction.number(0, 1.3);
    task.role.from(task.frame, [&](Moment& moment) { scale(moment, size); });
    task.role.during(task.frame, task.frame + 11, [&](Moment& moment, double way) {
        scale(moment, std::lerp(1 / size, 1, way));
    });
}

void shake(const Task& task) {
    task.role.during(task.frame, task.frame + 15, [](Moment& moment, double way) {
        moment.rotation += 5 * (1 - way) * std::sin(way * 6 * std::numbers::pi);
    });
}

void behind(const Task& task) {
    task.role.layer = Role::backdrops;
}

void front(const Task& task) {
    int highest = Role::foremost;
    for (const Role& other : task.act.roles)
        if (other.layer < Role::bubbles) highest = std::max(highest, other.layer + 1);
    task.role.layer = highest;
}

} // namespace

bool carryOut(std::string_view verb, const Task& task) {
    static const std::map<std::string_view, void (*)(const Task&)> verbs = {
        {"at", at},       {"to", to},         {"reach", reach},     {"visit", visit},
        {"step", step},   {"glides", glides}, {"flies", flies},     {"lands", lands},
        {"drop", drop},   {"by", by},         {"circles", circles}, {"like", like},
        {"alone", alone}, {"looks", looks},   {"says", says},       {"shows", shows},
        {"plays", plays}, {"appear", appear}, {"becomes", becomes}, {"vanish", vanish},
        {"swell", swell}, {"shrink", shrink}, {"enter", enter},     {"leave", leave},
        {"hop", hop},     {"topple", topple}, {"spin", spin},       {"size", size},
        {"turn", turn},   {"grow", grow},     {"shake", shake},     {"behind", behind},
        {"front", front},
    };
    const auto found = verbs.find(verb);
    if (found == verbs.end()) return false;
    found->second(task);
    return true;
}
