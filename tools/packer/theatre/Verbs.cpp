/*
 * Carries out one direction at a time: carryOut() finds the function for the verb and hands it the
 * task. Many of these functions rewrite the role's moments, either from the task's frame on or
 * within a span, while others leave a record in the act, such as an attachment, a speech or a
 * trace. A change builds on the moments that earlier directions left, so the order of the
 * directions matters. Words are read by their position, and several functions stop with
 * direction.fail() when one doesn't fit.
 */
#include "tools/packer/theatre/Verbs.h"

#include "tools/packer/theatre/Faces.h"
#include "tools/packer/theatre/Motions.h"
#include "tools/packer/theatre/Places.h"
#include "tools/packer/theatre/Portals.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr int bubbleStays = 40; // frames

// The only word of a direction such as "says happy"; empty without one.
std::string wordOf(const Direction& direction) {
    return direction.words.empty() ? std::string() : direction.words[0];
}

// The symbol that the direction's first word means.
std::string pictureOf(const Task& task) {
    std::string symbol = task.act.wardrobe.symbol(wordOf(task.direction));
    if (symbol.empty()) task.direction.fail("a picture");
    return symbol;
}

// From one place to another.

void at(const Task& task) {
    const Target target = targetOf(task);
    task.role.from(task.frame, [&](Moment& moment) {
        moment.there = true;
        moment.x = target.x;
        moment.y = target.y;
        moment.aloft = false;
    });
    rest(task.role, task.frame);
    // lands() counts from this frame how much time there was for a flight.
    task.role.settled = task.frame;
}

// The frames that are told win; otherwise the way itself decides how long it takes.
int lengthOf(const Target& target, const Task& task) {
    return target.frames ? target.frames : framesFor(task.role, task.frame, target);
}

void to(const Task& task) {
    const Target target = targetOf(task);
    // The end is one past the last frame of the walk. In a clip of 100 frames, a walk of 10 from
    // frame 95 gets the frames 95 to 100.
    const int end = std::min(task.frame + lengthOf(target, task), task.act.frames + 1);
    std::vector<int> when;
    for (int each = task.frame; each < end; ++each) when.push_back(each);
    walk(task.role, when, target);
}

void reach(const Task& task) {
    arrive(task.role, task.frame, targetOf(task));
}

void visit(const Task& task) {
    // The place is remembered by its word alone, so a second visit with another Y does nothing. A
    // plain reach isn't remembered as a visit.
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
    fly(task.role, task.frame, target.frames ? target.frames : 20, target, target.high);
}

void lands(const Task& task) {
    const Target target = targetOf(task);
    // Whoever settled in frame 50 and lands in 58 flies for 8 frames, 51 to 58. After a longer
    // rest the flight takes 20 frames unless it is told otherwise.
    const int since = std::clamp(task.frame - task.role.settled, 1, 20);
    // A flight can't begin before frame 1: one of 12 frames that lands in frame 5 is cut to 5.
    const int length = std::min(target.frames ? target.frames : since, task.frame);
    fly(task.role, task.frame - length + 1, length, target, target.high);
}

void passes(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    const auto& words = direction.words;
    // All words before "in" are marks, however many there are, and targetOf() reads on from there.
    const std::size_t marks = std::ranges::find(words, "in") - words.begin();
    const int length = targetOf(task, marks).frames;
    if (marks == 0 || length == 0) direction.fail("marks, then in and a number of frames");
    std::vector<Point> places;
    // The marks are read as they are in the first frame, so one that moves later isn't followed.
    for (std::size_t mark = 0; mark < marks; ++mark)
        places.push_back(act.placeOf(readSpot(words[mark], task), frame));
    glideThrough(role, frame, length, places);
}

void circles(const Task& task) {
    const Target centre = targetOf(task);
    const int length = centre.frames ? centre.frames : 40;
    task.role.during(task.frame, task.frame + length - 1, [&](Moment& moment, double way) {
        // Each moment is turned about the centre from where it already is, so an earlier move goes
        // on beneath the circle. As y grows downwards, a role 100 units below the centre is 100
        // units to its right after a quarter of the way, turned by -90 degrees.
        const double angle = 2 * std::numbers::pi * way;
        const double dx = moment.x - centre.x, dy = moment.y - centre.y;
        moment.x = centre.x + dx * std::cos(angle) + dy * std::sin(angle);
        moment.y = centre.y + dy * std::cos(angle) - dx * std::sin(angle);
        moment.rotation -= 360 * way;
        moment.aloft = true;
    });
}

void drop(const Task& task) {
    const auto& words = task.direction.words;
    // The first word is a height unless it is "in", so the frames are looked for one word further
    // on when a height is given. Without a height the fall ends on the ground.
    const bool told = !words.empty() && words[0] != "in";
    const int length = targetOf(task, told ? 1 : 0).frames;
    fall(task.role, task.frame, length ? length : falling,
         told ? readHeight(words[0], task) : ground);
}

void rolls(const Task& task) {
    task.role.from(task.frame, [](Moment& moment) { moment.rolls = true; });
}

// The frame of the move "touch", which goes from the ground upwards, that has the hand so high.
int frameWithHandAt(double height, const Role& figure, const Move& touch, Art& art) {
    const auto miss = [&](int shows) {
        return std::abs(art.mark(figure.symbol, "hand", shows).y - height);
    };
    // Every frame of the move is tried, and of two that are equally near the earlier one wins.
    int best = touch.from;
    for (int shows = touch.from; shows <= touch.to; ++shows)
        if (miss(shows) < miss(best)) best = shows;
    return best;
}

void touches(const Task& task) {
    constexpr int stretching = 3; // frames
    const auto& [act, role, frame, direction] = task;
    const Move* const touch = role.move("touch");
    if (!touch) direction.fail("a figure that has a move touch");
    const Target target = targetOf(task);
    const Moment start = role.at(frame);
    // The side is 1 or -1, and 1 if the target is exactly where the role stands.
    const double side = std::copysign(1, target.x - start.x);
    // The hand's mark is in the figure's own units. A target 100 units above a figure of scale 0.5
    // is therefore looked up at -200.
    const int shows =
        frameWithHandAt((target.y - start.y) / start.scaleY, role, *touch, act.wardrobe.art);
    // A figure that looks left has a negative scaleX, so its size alone is used here and the side
    // gives the direction. With the hand 80 units out at scale 0.5, a figure coming from the left
    // stops 40 units short of the target.
    const double reach =
        act.wardrobe.art.mark(role.symbol, "hand", shows).x * std::abs(start.scaleX);
    const int end = frame + (target.frames ? target.frames : 10);

    // He has arrived three frames before the touch and keeps his own height, since only the hand
    // goes to the target's. The facing and the pose are set after the walk so that they have the
    // last word in these frames.
    arrive(role, frame - stretching, {target.x - side * reach, start.y});
    role.from(frame - stretching, [&](Moment& moment) { face(moment, side); });
    role.during(frame - stretching + 1, end, [&](Moment& moment, double) { moment.shows = shows; });
    rest(role, end + 1);
    role.settled = frame;
}

// With others.

void alone(const Task& task) {
    task.act.release(task.role, task.frame);
}

void attach(const Task& task, Attachment::Kind kind, const Spot& spot, const Spot& farSpot = {}) {
    const auto& [act, role, frame, direction] = task;
    // Refuses a role that would follow itself, or a leader that already keeps to this role in this
    // frame, because then neither would have a place of its own. The far spot has a role only
    // where something spans two places.
    for (const Role* leader : {spot.role, farSpot.role})
        if (leader && (leader == &role || act.keepsTo(*leader, role, frame)))
            direction.fail("roles that don't keep to each other in a circle");
    // The old tie has to end before the new one begins, since the new one is entered as lasting to
    // the end of the clip.
    act.release(role, frame);
    act.attachments.push_back({&role, kind, spot, frame, act.frames, farSpot});
    role.from(frame, [](Moment& moment) { moment.there = true; });
}

// ROLE [MARK] [DX DY]
void keepTo(const Task& task, Attachment::Kind kind) {
    const auto& [act, role, frame, direction] = task;
    Role* const leader = act.find(wordOf(direction), frame);
    if (!leader || direction.words.empty()) direction.fail("whose side to keep to");
    // The offset takes two words, so an even count means that there is a mark: "hero hand 5 -10"
    // has four words and its numbers start at word 2, while "hero 5 -10" has three and they start
    // at word 1.
    const bool marked = direction.words.size() % 2 == 0;
    const std::string mark = marked ? direction.words[1] : "";
    if (marked && !act.wardrobe.art.hasMark(leader->symbol, mark))
        direction.fail("a mark of " + leader->symbol + " instead of " + mark);
    attach(
        task, kind,
        {leader, mark, {direction.number(marked ? 2 : 1, 0), direction.number(marked ? 3 : 2, 0)}});
    // A layer belongs to the role and not to its moments, so this holds for the whole clip. It can
    // raise the role but not lower it.
    role.layer = std::max(role.layer, leader->layer); // so that it isn't lost behind other things
}

void by(const Task& task) {
    keepTo(task, Attachment::Kind::Beside);
}

void like(const Task& task) {
    keepTo(task, Attachment::Kind::Alike);
}

void hangs(const Task& task) {
    const Move* const hang = task.role.move("hang");
    // Checked before the role is attached, since the move is needed right after.
    if (!hang) task.direction.fail("a figure that has a move hang");
    keepTo(task, Attachment::Kind::Hanging);
    play(task.role, task.frame, *hang);
}

void spans(const Task& task) {
    const auto& words = task.direction.words;
    if (words.size() != 2) task.direction.fail("the two places that it reaches between");
    attach(task, Attachment::Kind::Spanning, readSpot(words[0], task), readSpot(words[1], task));
}

void trails(const Task& task) {
    constexpr int ghosts = 8;
    const auto& [act, role, frame, direction] = task;
    const int length = targetOf(task).frames;
    const int end = length ? frame + length - 1 : act.frames;
    // Each ghost does what the role did so many frames ago, so it comes that much later and has a
    // moment to copy from the start. The first has an alpha of 0.45 and the eighth about 0.06,
    // each a hair further back.
    for (int lag = 1; lag <= ghosts; ++lag) {
        Role& ghost = act.add("", role.symbol, role.layer);
        ghost.during(frame + lag, end, [&](Moment& moment, double) {
            moment = {.there = true,
                      .alpha = 0.45 * (ghosts + 1 - lag) / ghosts,
                      .depth = role.depthOf({}) - lag * Role::hair};
        });
        act.attachments.push_back(
            {&ghost, Attachment::Kind::Alike, {&role}, frame + lag, end, {}, lag});
    }
}

void traces(const Task& task) {
    // Lays no picture yet but leaves the record that lay() works from. The frames are 0 if none
    // are told, which means that the pictures stay.
    task.act.traces.push_back({&task.role, pictureOf(task), task.frame, targetOf(task, 1).frames});
}

// What it shows.

void looks(const Task& task) {
    const bool left = wordOf(task.direction) == "left";
    task.role.from(task.frame, [&](Moment& moment) { face(moment, left ? -1 : 1); });
}

void says(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    std::string picture = act.wardrobe.symbol("face/" + wordOf(direction));
    if (picture.empty()) picture = act.wardrobe.symbol(wordOf(direction));
    if (picture.empty()) direction.fail("a face or a picture");
    // Asked only after the picture was found, so a wrong word fails even where the role isn't
    // there to say it.
    if (!role.at(frame).there) return;
    const int length = targetOf(task, 1).frames;
    // A bubble said in frame 100 would stay until 140; if the same role speaks again in 120, it
    // ends in 119.
    for (Speech& earlier : act.speeches) // one thought at a time
        if (earlier.speaker == &role) earlier.to = std::min(earlier.to, frame - 1);
    act.speeches.push_back(
        {&role, wordOf(direction), picture, frame, frame + (length ? length : bubbleStays)});
}

void feels(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    if (act.wardrobe.symbol("face/" + wordOf(direction)).empty()) direction.fail("a face");
    const int length = targetOf(task, 1).frames;
    // Without frames the face stays to the end of the clip. No speech is added, so bubbles already
    // there are left alone.
    feel(role, wordOf(direction), frame, length ? frame + length - 1 : act.frames,
         act.wardrobe.art);
}

void shows(const Task& task) {
    const std::string& symbol = task.role.symbol;
    const std::optional<int> frame = task.act.wardrobe.art.frame(symbol, wordOf(task.direction));
    if (!frame) task.direction.fail("a label that " + symbol + " has");
    task.role.from(task.frame, [&](Moment& moment) { moment.shows = *frame; });
}

void plays(const Task& task) {
    // A symbol without a timeline counts as a single frame.
    const Timeline* const timeline = task.act.wardrobe.art.timeline(task.role.symbol);
    play(task.role, task.frame, {.to = timeline ? timeline->frames : 1, .loops = true});
}

void becomes(const Task& task) {
    const auto& [act, role, frame, direction] = task;
    // The symbol belongs to the whole role, so a change needs a second role. It gets the same name
    // and layer and takes over from this frame.
    act.replace(role, act.add(role.name, pictureOf(task), role.layer), frame);
}

// Coming and going.

using Look = std::function<void(Moment&, double way)>;

void come(const Task& task, const Look& look) {
    // At least one frame, so that the look is applied even when no length is told.
    const int length = std::max(1, targetOf(task).frames);
    task.role.from(task.frame, [](Moment& moment) { moment.there = true; });
    task.role.during(task.frame, task.frame + length - 1, look);
}

void go(const Task& task, const Look& look) {
    const int length = targetOf(task).frames;
    // Without a length this span ends before it begins, so the look is skipped and the role is
    // gone at once.
    task.role.during(task.frame, task.frame + length - 1, look);
    task.role.from(task.frame + length, [](Moment& moment) { moment.there = false; });
}

void appear(const Task& task) {
    come(task, [](Moment& moment, double way) { moment.alpha = way; });
}

void vanish(const Task& task) {
    // Multiplied and not set, so a role that is already pale fades from there instead of lighting
    // up first.
    go(task, [](Moment& moment, double way) { moment.alpha *= 1 - way; });
}

void swell(const Task& task) {
    come(task, [](Moment& moment, double way) { scale(moment, way); });
}

void shrink(const Task& task) {
    go(task, [](Moment& moment, double way) { scale(moment, 1 - way); });
}

// On the spot.

void hop(const Task& task) {
    const double height = task.direction.number(0, 90);
    task.role.during(task.frame, task.frame + 11, [&](Moment& moment, double way) {
        // Up is towards smaller y. The lift grows by just as much as y shrinks, so the two have to
        // be changed together.
        moment.y -= height * arc(way);
        moment.lift += height * arc(way);
    });
}

void topple(const Task& task) {
    const double angle = task.direction.number(0, 90);
    // The role lies at the full angle from now on, and the span then takes back what it hasn't
    // fallen yet. Of 90 degrees it has done 22.5 halfway, so it falls faster and faster.
    task.role.from(task.frame, [&](Moment& moment) { moment.rotation += angle; });
    task.role.during(task.frame, task.frame + 11, [&](Moment& moment, double way) {
        moment.rotation -= angle * (1 - way * way);
    });
}

void spin(const Task& task) {
    // A round takes 20 frames, so 2 rounds take 40, and -0.5 takes 10 in the other direction.
    const double rounds = task.direction.number(0, 1);
    task.role.during(task.frame, task.frame + int(20 * std::abs(rounds)) - 1,
                     [&](Moment& moment, double way) { moment.rotation += 360 * rounds * way; });
}

// Brings a number of the role's moments to a value, at once or in the frames that are told.
void change(const Task& task, double Moment::*number, double to) {
    // Has to be read before the next line overwrites it. If no frames are told, the span below is
    // empty and the new value holds at once.
    const double from = task.role.at(task.frame).*number;
    task.role.from(task.frame, [&](Moment& moment) { moment.*number = to; });
    task.role.during(
        task.frame, task.frame + targetOf(task, 1).frames - 1,
        [&](Moment& moment, double way) { moment.*number = std::lerp(from, to, way); });
}

void size(const Task& task) {
    const double size = task.direction.number(0, 1);
    // The sign of scaleX tells which way the role looks. At -1, a size of 0.5 has to become -0.5,
    // or the role would turn round.
    change(task, &Moment::scaleX, std::copysign(size, task.role.at(task.frame).scaleX));
    change(task, &Moment::scaleY, size);
}

void tall(const Task& task) {
    change(task, &Moment::scaleY, task.direction.number(0, 1));
}

void turn(const Task& task) {
    change(task, &Moment::rotation, task.direction.number(0, 0));
}

void grow(const Task& task) {
    const double size = task.direction.number(0, 1.3);
    // The final size comes first and is then scaled back within the span. With 1.3, the factor
    // starts at 1 / 1.3, which gives the old size, and ends at 1; halfway the role is 1.15 times
    // as large.
    task.role.from(task.frame, [&](Moment& moment) { scale(moment, size); });
    task.role.during(task.frame, task.frame + 11, [&](Moment& moment, double way) {
        scale(moment, std::lerp(1 / size, 1, way));
    });
}

void shake(const Task& task) {
    task.role.during(task.frame, task.frame + 15, [](Moment& moment, double way) {
        // Three swings to and fro that die away, starting and ending at the role's own rotation. A
        // twelfth of the way in it leans by about 4.6 degrees.
        moment.rotation += 5 * (1 - way) * std::sin(way * 6 * std::numbers::pi);
    });
}

// Right behind the role that the direction names, or right in front of it.
void standNextTo(const Task& task, int side) {
    const Role& other = *readSpot(wordOf(task.direction), task).role;
    // The other's depth is read once, in this frame, so a later change of it isn't followed. Ten
    // hairs lie beyond the up to eight of the ghosts in trails() and short of the twenty at which
    // lay() puts its pictures.
    const double depth = other.depthOf(other.at(task.frame)) + side * 10 * Role::hair;
    task.role.from(task.frame, [&](Moment& moment) { moment.depth = depth; });
}

void behind(const Task& task) {
    if (!task.direction.words.empty()) return standNextTo(task, -1);
    task.role.layer = Role::backdrops;
}

void front(const Task& task) {
    if (!task.direction.words.empty()) return standNextTo(task, 1);
    // One layer above the highest so far, so of two roles that are sent to the front the later one
    // stands before the earlier.
    int highest = Role::foremost;
    for (const Role& other : task.act.roles) highest = std::max(highest, other.layer + 1);
    task.role.layer = highest;
}

} // namespace

bool carryOut(std::string_view verb, const Task& task) {
    // A new verb works only once it is entered here. The keys are views of literals, which live as
    // long as the program, as the static map needs.
    static const std::map<std::string_view, void (*)(const Task&)> verbs = {
        {"at", at},           {"to", to},         {"reach", reach},     {"visit", visit},
        {"step", step},       {"glides", glides}, {"flies", flies},     {"lands", lands},
        {"drop", drop},       {"by", by},         {"circles", circles}, {"like", like},
        {"alone", alone},     {"looks", looks},   {"says", says},       {"shows", shows},
        {"plays", plays},     {"appear", appear}, {"becomes", becomes}, {"vanish", vanish},
        {"swell", swell},     {"shrink", shrink}, {"enter", enter},     {"leave", leave},
        {"hop", hop},         {"topple", topple}, {"spin", spin},       {"size", size},
        {"turn", turn},       {"grow", grow},     {"shake", shake},     {"behind", behind},
        {"front", front},     {"hangs", hangs},   {"spans", spans},     {"trails", trails},
        {"touches", touches}, {"rolls", rolls},   {"tall", tall},       {"passes", passes},
        {"traces", traces},   {"feels", feels},
    };
    const auto found = verbs.find(verb);
    // An unknown verb isn't an error here: the caller learns of it and can try something else,
    // such as a move of the figure.
    if (found == verbs.end()) return false;
    found->second(task);
    return true;
}
