#include "tools/packer/theatre/Theatre.h"

#include "data/DataError.h"
#include "tools/packer/theatre/Script.h"

namespace {

// What a part of the scene looks like in a clip, where its slide stands in that slot.
Moment momentOf(const Part& part, const SceneSlide* slot) {
    const Pose& pose = part.poses.front();
    return {.there = true,
            .x = pose.x + (slot ? slot->x : 0),
            .y = pose.y,
            .scaleX = pose.scaleX,
            .scaleY = pose.scaleY,
            .rotation = pose.rotation,
            .shows = pose.shows};
}

} // namespace

Theatre::Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, const DataNode& gestures,
                 Art& art)
    : scene(scene)
    , storyboard(scene, clips)
    , gestures(gestures)
    , wardrobe(art, scene.codename) {}

void Theatre::addClip(PackageContent& package, const ClipSheet& clip) const {
    Act act(wardrobe, clip.frames);
    const Arrangement arrangement =
        clip.isOutcome() ? Arrangement(scene, clip.key) : Arrangement(scene);
    if (clip.playsSlides()) castArrangement(act, arrangement);
    for (const ChildSpan& child : clip.children) castChild(act, child, arrangement);

    const Script script(clip, scene, storyboard, gestures);
    for (const auto& [frame, effect] : script.unexplained) act.stir(frame, effect);
    for (const auto& [frame, direction] : script.directions)
        if (frame <= clip.frames) act.perform(frame, direction);

    Timeline timeline{clip.frames, clip.labels, clip.cues, act.parts(), {}};
    for (const Part& part : timeline.parts) wardrobe.art.addTo(package, part.symbol);
    package.definitions.emplace_back(clip.className(scene.codename),
                                     std::make_shared<const Timeline>(std::move(timeline)));
}

// The things of the chosen options, slot by slot, and whoever waits at the start.
void Theatre::castArrangement(Act& act, const Arrangement& arrangement) const {
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const std::vector<Prop>& things = arrangement.thingsIn(slot);
        castProps(act, things, &scene.slides[slot]);
        if (!things.empty()) act.nickname("slot" + std::to_string(slot + 1), things.front().name);
    }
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
    Moment moment;
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const SceneSlide& panel = scene.slides[slot];
        for (const Prop& prop : arrangement.optionIn(slot).extra)
            if (prop.name == child.name)
                moment = momentOf(wardrobe.part(prop, panel.width), &panel);
    }
    moment.there = false;
    Role& role = act.cast(child.name, symbol, moment);
    role.layer = Role::children;
    role.during(child.from, child.to, [](Moment& moment, double) { moment.there = true; });
}
