/*
 * Turns a scene's props into nested timelines and puts them into the package as definitions.
 * `build` makes the root. Each slide holds its options, and each option holds its backdrop, its
 * elements and a border. The inner timelines are added first, because `add` gives back the full
 * symbol by which the outer one refers to them. `glass` is settled at construction and changes
 * both the background and the backdrops of the options.
 */
#include "tools/packer/theatre/Scenery.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double beyondSlides = 8; // how far the background goes on beside them

Part still(std::string name, std::string symbol, double x = 0, double y = 0) {
    Pose pose;
    pose.x = static_cast<float>(x);
    pose.y = static_cast<float>(y);
    pose.shows = 1;
    return {std::move(name), std::move(symbol), 1, 1, {pose}};
}

// The slides cover what the initial state shows, and what stands in depth. Where they all have the
// same panel, it can stand behind that instead, and they are panes of glass.
bool canBeGlass(const Scene& scene) {
    const auto shows = [](const std::vector<Prop>& state) { return !state.empty(); };
    const bool covers = !scene.inDepth.empty() || std::ranges::any_of(scene.initialStates, shows);
    if (scene.slides.empty() || !covers) return false;
    // Needs an option in the first slide. This may be an empty backdrop, but the loop starts with
    // the same one and returns before it reads `first.front()`.
    const auto& first = scene.slides.front().options.front().backdrop;
    for (const SceneSlide& slide : scene.slides)
        for (const SceneOption& option : slide.options)
            if (option.backdrop.empty() || !option.backdrop.front().isPanel() ||
                option.backdrop.front().symbol != first.front().symbol)
                return false;
    return true;
}

} // namespace

Scenery::Scenery(const Scene& scene, Art& art, PackageContent& package)
    : scene(scene)
    , wardrobe(art, scene.codename)
    , package(package)
    , glass(canBeGlass(scene)) {}

void Scenery::build() {
    Timeline root;
    root.parts.push_back(still("bg", addBackground()));
    if (!scene.inDepth.empty())
        root.parts.push_back(still("", addStates({scene.inDepth}, "depth")));
    // Raises the slide so that its first option to be shown lies at the top of the stage: with a
    // `firstOption` of 3 the slide is at minus two stage heights, and the third option, two stage
    // heights down in it, comes to 0.
    for (std::size_t slide = 0; slide < scene.slides.size(); ++slide)
        root.parts.push_back(still("slide_" + std::to_string(slide + 1), addSlide(slide),
                                   scene.slides[slide].x,
                                   -(scene.slides[slide].firstOption - 1) * stageHeight));
    root.parts.push_back(still("initial_state", addStates(scene.initialStates, "initial_state")));
    package.root = add("scene", std::move(root));
}

// Where the scene names none, the first slide's panel shows beyond the slides: most screens are a
// little wider.
std::string Scenery::addBackground() {
    // Without slides there is no panel to borrow, so an empty background is added as it is, as a
    // single state.
    if (!scene.background.empty() || scene.slides.empty())
        return addStates({scene.background}, "bg");
    std::vector<Prop> panels;
    for (Prop prop : scene.slides.front().options.front().backdrop) {
        if (!prop.isPanel()) continue;
        // Starts 8 units left of the stage. With the width given below, 16 more than the stage's,
        // it also ends 8 units beyond the right edge.
        prop.x = -beyondSlides;
        panels.push_back(std::move(prop));
    }
    if (glass)
        for (const SceneSlide& slide : scene.slides) {
            // `canBeGlass` has made sure that every backdrop begins with a panel, so `front()` is
            // there to be read. These panels stand where the slides are and show through their
            // panes.
            Prop panel = slide.options.front().backdrop.front();
            panel.x = slide.x;
            panel.symbol = Wardrobe::panel(panel.symbol, slide.width);
            panels.push_back(std::move(panel));
        }
    return addStates({panels}, "bg", stageWidth + 2 * beyondSlides);
}

// The options of a slide lie below each other, each as high as the stage.
std::string Scenery::addSlide(std::size_t number) {
    const SceneSlide& slide = scene.slides[number];
    const std::string name = "slide_" + std::to_string(number + 1);
    Timeline timeline;
    if (slide.fixed) timeline.marks.push_back("fixed");
    // Options are named from 1 but placed from 0: "opt_1" lies at 0, "opt_2" one stage height
    // below.
    for (std::size_t index = 0; index < slide.options.size(); ++index) {
        const std::string option = "opt_" + std::to_string(index + 1);
        timeline.parts.push_back(still(option,
                                       addOption(slide, slide.options[index], name + "/" + option),
                                       0, index * stageHeight));
    }
    return add(name, std::move(timeline));
}

std::string Scenery::addOption(const SceneSlide& slide, const SceneOption& option,
                               const std::string& name) {
    Timeline timeline;
    // A copy, because the pane replaces the panel only in what is packed. The scene keeps its own
    // symbol, which `addBackground` reads.
    std::vector<Prop> backdrop = option.backdrop;
    if (glass) backdrop.front().symbol = "glass-pane";
    for (const Prop& prop : backdrop) timeline.parts.push_back(part(prop, slide.width));
    timeline.parts.push_back(
        still("elements", addStates(option.states, name + "/elements", slide.width)));
    if (!option.extra.empty())
        timeline.parts.push_back(still("extra", addStates({option.extra}, name + "/extra")));
    // The symbol has a whole number in its name, so a width of 512.4 asks for "border/512". It
    // doesn't go through `part`, and so its art has to be added here.
    const std::string border = "border/" + std::to_string(std::lround(slide.width));
    wardrobe.art.addTo(package, border);
    timeline.parts.push_back(still("border", border));
    return add(name, std::move(timeline));
}

// One frame for each state.
std::string Scenery::addStates(const States& states, const std::string& name, double width) {
    Timeline timeline;
    // An empty list of states gives a timeline of 0 frames, while a list with one empty state
    // gives one blank frame.
    timeline.frames = static_cast<int>(states.size());
    for (std::size_t state = 0; state < states.size(); ++state)
        for (const Prop& prop : states[state]) {
            Part part = this->part(prop, width);
            // State 0 is seen in frame 1 alone. Part and pose have to name the same frame, and the
            // pose keeps the picture that it `shows`.
            part.from = part.to = part.poses[0].frame = static_cast<int>(state + 1);
            timeline.parts.push_back(std::move(part));
        }
    return add(name, std::move(timeline));
}

// Props go through here rather than straight to the wardrobe, so that the package also gets the
// art that their symbols refer to.
Part Scenery::part(const Prop& prop, double width) {
    Part part = wardrobe.part(prop, width);
    wardrobe.art.addTo(package, part.symbol);
    return part;
}

// Gives the symbol's full name.
std::string Scenery::add(const std::string& name, Timeline timeline) {
    // An option's elements are called, for instance, the codename followed by
    // "/slide_1/opt_2/elements".
    const std::string symbol = scene.codename + "/" + name;
    package.definitions.emplace_back(symbol, std::make_shared<const Timeline>(std::move(timeline)));
    return symbol;
}
