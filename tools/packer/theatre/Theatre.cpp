#include "tools/packer/theatre/Theatre.h"

#include "data/DataError.h"
#include "tools/packer/level/ClipKey.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double beyondSlides = 8;
constexpr double besideThings = 150; // how far from a thing the hero stops

// Clips with labels or moves wait to be told what to show; the others play by themselves.
int frameOf(const Prop& prop, const Timeline* timeline) {
    if (prop.shows.empty()) return timeline && !timeline->labels.empty() ? 1 : 0;
    if (timeline)
        for (const Label& label : timeline->labels)
            if (label.name == prop.shows) return label.frame;
    prop.line.fail("a label that " + prop.symbol + " has instead of " + prop.shows);
}

Pose poseOf(const Prop& prop, const Timeline* timeline) {
    Pose pose;
    pose.shows = frameOf(prop, timeline);
    pose.x = static_cast<float>(prop.x);
    pose.y = static_cast<float>(prop.y);
    pose.scaleX = static_cast<float>(prop.flipped ? -prop.scale : prop.scale);
    pose.scaleY = static_cast<float>(prop.scale);
    pose.rotation = static_cast<float>(prop.rotation);
    return pose;
}

Part still(std::string name, std::string symbol, double x, double y) {
    Pose pose;
    pose.x = static_cast<float>(x);
    pose.y = static_cast<float>(y);
    pose.shows = 1;
    return {std::move(name), std::move(symbol), 1, 1, {pose}};
}

// Whether a prop fills its slide from edge to edge.
bool isPanel(const Prop& prop) {
    return prop.x == 0 && prop.y == 0;
}

// The slides cover what the initial state shows. Where they all have the same panel, it can stand
// behind that instead, and they are panes of glass.
bool canBeGlass(const Scene& scene) {
    const auto shows = [](const std::vector<Prop>& state) { return !state.empty(); };
    if (scene.slides.empty() || std::ranges::none_of(scene.initialStates, shows)) return false;
    const auto& first = scene.slides.front().options.front().backdrop;
    for (const SceneSlide& slide : scene.slides)
        for (const SceneOption& option : slide.options)
            if (option.backdrop.empty() || !isPanel(option.backdrop.front()) ||
                option.backdrop.front().symbol != first.front().symbol)
                return false;
    return true;
}

void define(PackageContent& package, const std::string& name, Timeline timeline) {
    package.definitions.emplace_back(name, std::make_shared<const Timeline>(std::move(timeline)));
}

} // namespace

Theatre::Theatre(const Scene& scene, const std::vector<ClipSheet>& clips, const DataNode& gestures,
                 Art& art)
    : scene(scene)
    , storyboard(scene, clips)
    , shared(gestures)
    , wardrobe(art, scene.codename)
    , art(art)
    , glass(canBeGlass(scene)) {}

void Theatre::addScene(PackageContent& package) {
    const std::string prefix = scene.codename + "/";
    Timeline root;
    root.parts.push_back(still("bg", addBackground(package, prefix + "bg"), 0, 0));
    for (std::size_t slot = 0; slot < scene.slides.size(); ++slot) {
        const SceneSlide& slide = scene.slides[slot];
        const std::string number = std::to_string(slot + 1);
        Timeline timeline;
        if (slide.fixed) timeline.marks.push_back("fixed");
        for (std::size_t option = 0; option < slide.options.size(); ++option) {
            const std::string name = "opt_" + std::to_string(option + 1);
            const std::string symbol =
                addOption(package, slide, option, prefix + "slide_" + number + "/" + name);
            timeline.parts.push_back(still(name, symbol, 0, option * stageHeight));
        }
        define(package, prefix + "slide_" + number, std::move(timeline));
        root.parts.push_back(still("slide_" + number, prefix + "slide_" + number, slide.x,
                                   -(slide.firstOption - 1) * stageHeight));
    }
    root.parts.push_back(still(
        "initial_state", addStates(package, scene.initialStates, prefix + "initial_state"), 0, 0));
    define(package, prefix + "scene", std::move(root));
    package.root = prefix + "scene";
}

// Where the scene names none, the first slide's panel shows beyond the slides: most screens are a
// little wider.
std::string Theatre::addBackground(PackageContent& package, const std::string& name) {
    if (!scene.background.empty() || scene.slides.empty())
        return addStates(package, {scene.background}, name);
    std::vector<Prop> panels;
    for (Prop prop : scene.slides.front().options.front().backdrop) {
        if (!isPanel(prop)) continue;
        prop.x = -beyondSlides;
        panels.push_back(std::move(prop));
    }
    if (glass)
        for (const SceneSlide& slide : scene.slides) {
            Prop panel = slide.options.front().backdrop.front();
            panel.x = slide.x;
            panel.symbol += "/" + std::to_string(std::lround(slide.width) + 2);
            panels.push_back(std::move(panel));
        }
    return addStates(package, {panels}, name, stageWidth + 2 * beyondSlides);
}

std::string Theatre::addOption(PackageContent& package, const SceneSlide& slide, std::size_t number,
                               const std::string& name) {
    const SceneOption& option = slide.options[number];
    Timeline timeline;
    for (Prop prop : option.backdrop) {
        if (glass && isPanel(prop)) prop.symbol = "glass-pane";
        timeline.parts.push_back(part(package, prop, slide.width));
    }
    const std::string elements = addStates(package, option.states, name + "/elements", slide.width);
    timeline.parts.push_back(still("elements", elements, 0, 0));
    if (!option.extra.empty())
        timeline.parts.push_back(
            still("extra", addStates(package, {option.extra}, name + "/extra"), 0, 0));
    const std::string border = "border/" + std::to_string(std::lround(slide.width));
    art.addTo(package, border);
    timeline.parts.push_back(still("border", border, 0, 0));
    define(package, name, std::move(timeline));
    return name;
}

// One frame for each state.
std::string Theatre::addStates(PackageContent& package,
                               const std::vector<std::vector<Prop>>& states,
                               const std::string& name, double width) {
    Timeline timeline;
    timeline.frames = static_cast<int>(states.size());
    for (std::size_t state = 0; state < states.size(); ++state)
        for (const Prop& prop : states[state]) {
            Part part = this->part(package, prop, width);
            part.from = part.to = part.poses[0].frame = static_cast<int>(state + 1);
            timeline.parts.push_back(std::move(part));
        }
    define(package, name, std::move(timeline));
    return name;
}

std::string Theatre::symbolOf(const Prop& prop, double width) const {
    const std::string symbol = wardrobe.symbol(prop.symbol, width);
    if (symbol.empty()) prop.line.fail("a picture that there is instead of " + prop.symbol);
    return symbol;
}

Part Theatre::part(PackageContent& package, const Prop& prop, double width) {
    const std::string symbol = symbolOf(prop, width);
    art.addTo(package, symbol);
    return {prop.name, symbol, 1, 1, {poseOf(prop, art.timeline(symbol))}};
}

void Theatre::addClip(PackageContent& package, const ClipSheet& clip) {
    Act act(wardrobe, clip.frames);
    const Arrangement arrangement =
        clip.isOutcome() ? Arrangement(scene, clip.key) : Arrangement(scene);
    if (clip.playsSlides()) castArrangement(act, arrangement);
    for (const ChildSpan& child : clip.children) castChild(act, child, arrangement);
    direct(act, clip);

    Timeline timeline{clip.frames, clip.labels, clip.cues, act.parts(), {}};
    for (const Part& part : timeline.parts) art.addTo(package, part.symbol);
    define(package, clip.className(scene.codename), std::move(timeline));
}

// The things of the chosen options, slot by slot, and whoever waits at the start.
void Theatre::castArrangement(Act& act, const Arrangement& arrangement) {
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const auto& [slide, option, state] = arrangement.slots[slot];
        const auto& things = scene.slides[slide].options[option].states[state];
        castProps(act, things, &scene.slides[slot]);
        if (!things.empty()) act.nickname("slot" + std::to_string(slot + 1), things.front().name);
    }
    castProps(act, scene.initialStates[arrangement.initialState], nullptr);
}

void Theatre::castProps(Act& act, const std::vector<Prop>& props, const SceneSlide* slide) {
    for (const Prop& prop : props)
        act.cast(prop.name, symbolOf(prop, slide ? slide->width : stageWidth),
                 momentOf(prop, slide));
}

Moment Theatre::momentOf(const Prop& prop, const SceneSlide* slide) const {
    const std::string symbol = symbolOf(prop, slide ? slide->width : stageWidth);
    const Pose pose = poseOf(prop, art.timeline(symbol));
    Moment moment;
    moment.there = true;
    moment.x = pose.x + (slide ? slide->x : 0);
    moment.y = pose.y;
    moment.scaleX = pose.scaleX;
    moment.scaleY = pose.scaleY;
    moment.rotation = pose.rotation;
    moment.shows = pose.shows;
    return moment;
}

// The picture that the game will ask the clip for, in front of all others: where the chosen options
// show it, if they do.
void Theatre::castChild(Act& act, const ChildSpan& child, const Arrangement& arrangement) {
    const std::string symbol = wardrobe.symbol(child.name);
    if (symbol.empty()) throw DataError(scene.codename + " has no picture " + child.name);
    Moment moment;
    for (std::size_t slot = 0; slot < arrangement.slots.size(); ++slot) {
        const auto& [slide, option, state] = arrangement.slots[slot];
        for (const Prop& prop : scene.slides[slide].options[option].extra)
            if (prop.name == child.name) moment = momentOf(prop, &scene.slides[slot]);
    }
    moment.there = false;
    Role& role = act.cast(child.name, symbol, moment);
    role.layer = Role::children;
    role.during(child.from, child.to, [](Moment& moment, double) { moment.there = true; });
}

// The directions under `clip` lines that mean the key. Those of another clip come later by `shift`
// frames, and its gestures are left to it.
void Theatre::readScript(Script& script, const std::string& key, int shift) const {
    if (storyboard.knows(key)) walkThrough(script, key, shift);
    for (const DataNode& node : scene.directions) {
        const auto& words = node.tokens();
        const auto meant = [&](const std::string& word) { return fits(word, key); };
        if (words[0] != "clip" || std::none_of(words.begin() + 1, words.end(), meant)) continue;
        for (const DataNode& line : node.children()) {
            if (line.has(1) && line.word(1).starts_with('+')) {
                readScript(script, line.word(0), shift + int(line.number(1)));
            } else if (line.isNumber(0)) {
                for (Direction& direction : readDirections(line, 1)) {
                    const int frame = int(line.number(0)) + shift + direction.delay;
                    script.byFrame.emplace(frame, std::move(direction));
                }
            } else if (shift == 0) {
                script.gestures.add(line);
            }
        }
    }
}

void Theatre::walkThrough(Script& script, const std::string& key, int shift) const {
    const auto still = [](const DataNode& node) { return node.word(0) == "stage" && node.has(1); };
    if (std::any_of(scene.directions.begin(), scene.directions.end(), still)) return;
    const std::vector<int> arrivals = storyboard.arrivals(key);
    if (shift == 0) script.byFrame.emplace(1, Direction{"hero", "at", {}});
    const Arrangement arrangement(scene, key);
    for (std::size_t slot = 0; slot < arrivals.size() && arrivals[slot]; ++slot) {
        const auto& [slide, option, state] = arrangement.slots[slot];
        const auto& things = scene.slides[slide].options[option].states[state];
        const SceneSlide& panel = scene.slides[slot];
        const double x =
            panel.x + (things.empty() ? panel.width / 2 : things.front().x) - besideThings;
        script.byFrame.emplace(arrivals[slot] + shift,
                               Direction{"hero", "reach", {std::to_string(x)}});
    }
}

void Theatre::direct(Act& act, const ClipSheet& clip) const {
    Script script;
    readScript(script, clip.key, 0);
    for (const DataNode& node : scene.directions)
        if (node.word(0) == "stage")
            for (const DataNode& line : node.children()) script.gestures.add(line);
    for (const DataNode& line : shared.children()) script.gestures.add(line);

    // What is said of a frame comes before what can be heard in it.
    for (const Cue& cue : clip.cues)
        for (const Command& command : cue.commands) {
            const bool sounds = command.name == "playFX" || command.name == "playFXLoop";
            const std::string& effect = sounds ? *command.arguments.at(0).text() : command.name;
            if (const auto* directions = script.gestures.of(effect))
                for (const Direction& direction : *directions)
                    script.byFrame.emplace(cue.frame + direction.delay, direction);
            else if (sounds)
                act.stir(cue.frame, effect);
        }
    for (const auto& [frame, direction] : script.byFrame)
        if (frame <= clip.frames) act.perform(frame, direction);
}
