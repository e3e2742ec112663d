/*
 * Each clip is staged from scratch: direct() casts the roles, has them carry out the script's
 * directions and finishes the act. addClip() reads the timeline's parts off such an act, while
 * faultsOf() looks through one for what would disturb a player. Nothing passes from one clip to
 * the next except what the constructor sets up and what addClip() puts into the package.
 */
#include "tools/packer/theatre/Theatre.h"

#include "data/DataError.h"
#include "tools/packer/theatre/Portals.h"
#include "tools/packer/theatre/Script.h"
#include "tools/packer/theatre/Sight.h"
#include "tools/packer/theatre/StandIns.h"

#include <algorithm>

namespace {

// What a part of the scene looks like in a clip, where its slide stands in that slot.
Moment momentOf(const Part& part, const SceneSlide* slot) {
    // Only the first pose counts, and a slot moves it sideways only: x 40 in a slot at 250 becomes
    // 290, while y stays as it is.
    const Pose& pose = part.poses.front();
    return {.there = true,
            .x = pose.x + (slot ? slot->x : 0),
            .y = pose.y,
            .scaleX = pose.scaleX,
            .scaleY = pose.scaleY,
            .rotation = pose.rotation,
            .shows = pose.shows};
}

// Of an intro; 0 without one.
int rewindPointOf(const ClipSheet& clip) {
    // An outcome gives 0 even if it has such a label. faultsOf() takes 0 as "no such frame".
    const auto label = std::ranges::find(clip.labels, "rewind", &Label::name);
    return label == clip.labels.end() || clip.isOutcome() ? 0 : label->frame;
}

// The names of those who can be seen in a frame, with where they stand.
std::multimap<std::string, Point> castIn(const Act& act, int frame) {
    // Several roles may share a name, so this can't be a plain map. Roles without a name, such as
    // the pictures of a trace, aren't compared.
    std::multimap<std::string, Point> cast;
    for (const Role& role : act.roles)
        if (!role.name.empty() && role.layer != Role::children &&
            overlap(act.boxOf(role, frame), wholeStage) > 0)
            cast.emplace(role.name, Point{role.at(frame).x, role.at(frame).y});
    return cast;
}

} // namespace

Theatre::Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, const DataNode& gestures,
                 Art& art)
    : scene(scene)
    , storyboard(scene, clips)
    , gestures(gestures)
    , wardrobe(art, scene.codename) {}

void Theatre::addClip(PackageContent& package, const ClipSheet& clip) const {
    const auto symbolOf = [&](const Role& role, const Moment& moment) {
        return addStandIn(package, role, moment, wardrobe);
    };
    Timeline timeline{clip.frames, clip.labels, clip.cues, direct(clip).parts(symbolOf), {}};
    package.definitions.emplace_back(clip.className(scene.codename),
                                     std::make_shared<const Timeline>(std::move(timeline)));
}

std::set<std::string> Theatre::faultsOf(const ClipSheet& clip) const {
    // Without slides direct() casts no arrangement, so there is nothing to measure such a clip
    // against.
    if (!clip.playsSlides()) return {};
    const Act act = direct(clip);
    std::set<std::string> faults = outOfSight(act);
    if (portalsMeet(act)) faults.insert("two portals in each other");
    if (act.rewindPoint)
        for (const std::string& name : outOfPlace(act, act.rewindPoint))
            faults.insert(name + " jumps when the tape stops");
    return faults;
}

// Who doesn't stand in a frame as in the picture that the player arranges first.
std::set<std::string> Theatre::outOfPlace(const Act& act, int frame) const {
    // From (300, 400) to (330, 420) it is about 36 units, which passes; to (330, 430) it is about
    // 42, which doesn't.
    constexpr double unnoticed = 40; // units
    Act arranged(wardrobe, 1);
    // No script is run on this act, so everybody stands where the scene puts them.
    castArrangement(arranged, Arrangement(scene));
    auto expected = castIn(arranged, 1);
    std::set<std::string> names;
    for (const auto& [name, place] : castIn(act, frame)) {
        const auto [first, last] = expected.equal_range(name);
        const auto same = std::find_if(first, last, [&](const auto& other) {
            return std::hypot(other.second.x - place.x, other.second.y - place.y) < unnoticed;
        });
        // Each place can be taken once. Of two expected roles with the same name, one that is
        // found uses up one place, and the other must be found too.
        if (same == last)
            names.insert(name);
        else
            expected.erase(same);
    }
    // Whoever is left over was expected but isn't in sight at that place.
    for (const auto& [name, place] : expected) names.insert(name);
    return names;
}

Act Theatre::direct(const ClipSheet& clip) const {
    Act act(wardrobe, clip.frames);
    act.rewindPoint = rewindPointOf(clip);
    const Arrangement arrangement =
        clip.isOutcome() ? Arrangement(scene, clip.key) : Arrangement(scene);
    // The cast has to be there before the directions, which move roles that exist. finish() comes
    // after the last of them.
    if (clip.playsSlides()) castArrangement(act, arrangement);
    for (const ChildSpan& child : clip.children) castChild(act, child, arrangement);

    const Script script(clip, scene, storyboard, gestures);
    for (const auto& [frame, effect] : script.unexplained) act.stir(frame, effect);
    // A direction from before the clip begins is carried out in frame 1, and one past its last
    // frame is dropped.
    for (const auto& [frame, direction] : script.directions)
        if (frame <= clip.frames) act.perform(std::max(1, frame), direction);
    act.finish();
    return act;
}

// The things of the chosen options, slot by slot, and whoever waits at the start.
void Theatre::castArrangement(Act& act, const Arrangement& arrangement) const {
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const SceneSlide& panel = scene.slides[slot];
        // Remembers where this slot's roles begin. The slot keeps a pointer to the first of them,
        // or null if the option casts nobody, so roles must stay at their addresses while later
        // ones are added.
        const std::size_t first = act.roles.size();
        castProps(act, arrangement.thingsIn(slot), &panel);
        act.slots.push_back({panel.x, panel.x + panel.width,
                             first < act.roles.size() ? &act.roles[first] : nullptr});
        for (const Prop& prop : arrangement.optionIn(slot).backdrop) {
            if (prop.isPanel()) continue;
            const Part part = wardrobe.part(prop, panel.width);
            // The backdrop's things don't become roles. Only the box that each one covers on the
            // stage is kept.
            act.scenery.push_back(
                momentOf(part, &panel).placing().around(wardrobe.art.bounds(part.symbol)));
        }
    }
    // These props belong to no slot, so their places are already those of the stage.
    castProps(act, scene.initialStates[arrangement.initialState], nullptr);
}

void Theatre::castProps(Act& act, const std::vector<Prop>& props, const SceneSlide* slot) const {
    for (const Prop& prop : props) {
        const Part part = wardrobe.part(prop, slot ? slot->width : stageWidth);
        act.cast(part.name, part.symbol, momentOf(part, slot));
    }
}

// The picture that the game will ask the clip for, in front of all others: where the chosen options
// show it, if they do.
void Theatre::castChild(Act& act, const ChildSpan& child, const Arrangement& arrangement) const {
    const std::string symbol = wardrobe.symbol(child.name);
    if (symbol.empty())
        throw DataError("levels/" + scene.codename + "/art: expected a picture " + child.name +
                        ", which a clip has to hold");
    // If the chosen options don't show the picture, the moment keeps its defaults; if several do,
    // the last one counts.
    Moment moment;
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const SceneSlide& panel = scene.slides[slot];
        for (const Prop& prop : arrangement.optionIn(slot).extra)
            if (prop.name == child.name)
                moment = momentOf(wardrobe.part(prop, panel.width), &panel);
    }
    // Hidden in all frames first, then shown from child.from to child.to alone. The place found
    // above holds throughout.
    moment.there = false;
    Role& role = act.cast(child.name, symbol, moment);
    role.layer = Role::children;
    role.during(child.from, child.to, [](Moment& moment, double) { moment.there = true; });
}
