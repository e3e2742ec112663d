/*
 * Gives the tests a player to work with: a stage with plain shapes for pictures, an asset pack
 * kept in a map, and a shell that notes what is saved. A SmallLevel is turned into a package and
 * delivered, the player is told to play it, and time passes only when a test asks for frames.
 * Tests press and drag in the coordinates of the container and look nodes up by name. What the
 * player reports goes into the diary in the order in which it happens.
 */
#include "PlayedLevel.h"

#include "device/Files.h"
#include "game/GameCommands.h"
#include "stage/Picture.h"

#include <unistd.h>

namespace {

Part part(std::string name, std::string symbol, float x = 0, float y = 0, int shows = 0) {
    return {std::move(name), std::move(symbol), 1, 1, {{.x = x, .y = y, .shows = shows}}};
}

std::shared_ptr<const Timeline> timeline(Timeline timeline) {
    return std::make_shared<Timeline>(std::move(timeline));
}

// Searches depth first and takes the first match, so of several "elements" it finds that of the
// first option of the first slide.
NodeRef findIn(const NodeRef& node, const std::string& name) {
    if (node->name == name) return node;
    for (const NodeRef& child : node->children())
        if (const NodeRef found = findIn(child, name)) return found;
    return nullptr;
}

} // namespace

Timeline outcome(int frames, std::vector<Command> atEnd, std::vector<Cue> before) {
    // The clip is stopped before the other commands of its last frame run. That cue is appended,
    // so earlier cues must be given in the order of their frames.
    atEnd.insert(atEnd.begin(), {"stop", {}});
    before.push_back({frames, std::move(atEnd)});
    return {.frames = frames, .cues = std::move(before)};
}

PackageContent SmallLevel::content() const {
    PackageContent content{"Scene_" + codename, {}};
    Timeline scene{.parts = {part("initial_state", "States")}};
    for (std::size_t i = 0; i < options.size(); ++i) {
        const std::string number = std::to_string(i + 1);
        Timeline slide;
        if (fixed) slide.marks = {"fixed"};
        for (int k = 0; k < options[i]; ++k)
            slide.parts.push_back(part("opt_" + std::to_string(k + 1), "Option", 0, k * 1280));
        const std::string symbol = "Slide_" + codename + "_" + number;
        content.definitions.emplace_back(symbol, timeline(std::move(slide)));
        // Slides are numbered from 1 but placed from 0: slide_1 stands at 0 and slide_2 at 400,
        // the width of a panel.
        scene.parts.push_back(part("slide_" + number, symbol, i * 400));
    }
    content.definitions.emplace_back(content.root, timeline(std::move(scene)));
    for (const auto& [name, clip] : clips) {
        // The intro of forest becomes Anm_forest_intro, while names that begin with Tut are kept
        // as they are.
        const std::string prefix = name.starts_with("Tut") ? "" : "Anm_" + codename + "_";
        content.definitions.emplace_back(prefix + name, timeline(clip));
    }
    return content;
}

PlayedLevel::PlayedLevel() {
    auto& classes = stage.classes;
    const auto define = [&](const char* name, Timeline content) {
        // part() makes parts that last one frame; here they are stretched over the whole clip, so
        // that a later frame is not empty.
        for (Part& part : content.parts) part.to = content.frames;
        classes.define(name, timeline(std::move(content)));
    };
    classes.define("panel", Image::plain({}, {0, 0, 400, 1280}));
    // Lies evenly around its origin, so the origin of a button is also its middle.
    classes.define("dot", Image::plain({}, {-50, -50, 100, 100}));
    define("States", {.frames = 3, .parts = {part("extra", "dot")}});
    define("Option", {.parts = {part("", "panel"), part("elements", "States", 0, 0, 1),
                                part("border", "panel")}});

    define("Faces", {.frames = 3, .parts = {part("", "dot")}});
    for (const char* button :
         {"ButtonPlay", "ButtonPause", "ButtonRewind", "ButtonPlayTV", "ButtonRewindTV"})
        define(button, {.parts = {part("b", "Faces", 0, 0, 1)}});
    define("ArrowV", {.parts = {part("", "dot")}});
    define("ArrowH", {.parts = {part("", "dot")}});
    define("AnmRewindEffect", {.frames = 5, .parts = {part("tape", "dot")}});
    define("PauseButtons",
           {.parts = {part("b_resume", "Faces", -400, 640), part("b_retry", "Faces", -200, 640),
                      part("b_menu", "Faces", 0, 640), part("b_music", "Faces", 200, 640),
                      part("b_sfx", "Faces", 400, 640)}});
    define("PauseLayer", {.parts = {part("buttons", "PauseButtons")}});

    addGameCommands(classes);
    // Set after the game's commands, so that it stands whatever they put under this name. It notes
    // sound and frame, and nothing while sounds are turned off.
    classes.commands["playFX"] = [this](Clip& clip, const std::vector<Value>& arguments) {
        if (!audio.audioPlayCommandsEnabled) return;
        diary += *arguments.at(0).text() + "@" + std::to_string(clip.currentFrame()) + " ";
    };

    shell.numLevels = 10;
    shell.picture = std::make_shared<Node>();
    shell.container = std::make_shared<Node>();
    // Half size keeps container and screen apart: the point 600, 900 lies at 300, 450 in the
    // picture.
    shell.container->scaleX = shell.container->scaleY = 0.5;
    shell.picture->add(shell.container);
    stage.root().add(shell.picture);
    // Not added to the picture here, so a test that finds it there knows that the player has put
    // it up.
    shell.darkOverlay = std::make_shared<Picture>(Image::plain({0, 0, 0}, {0, 0, 2272, 1280}));
    shell.darkOverlay->name = "darkOverlay";
    // The process id keeps test runs that go on at the same time out of each other's files.
    shell.installDirectory =
        std::filesystem::path(testing::TempDir()) / ("tovarin-levels-" + std::to_string(getpid()));
    std::filesystem::create_directories(shell.installDirectory / "assets/levels");
    shell.readAsset = [this](const std::string& path) -> std::optional<Bytes> {
        const auto found = assetPack.find(path);
        if (found == assetPack.end()) return {};
        return found->second;
    };
    shell.saveState = [this](const ProgressChange& change) {
        diary += "saved ";
        // Level and intro only ever rise, so playing an old level again takes nothing back. The
        // extras come as a whole set and replace the old one, with 0 for no news.
        record.level = std::max<std::uint32_t>(record.level, change.level);
        record.levelIntro = std::max(record.levelIntro, change.levelIntro);
        if (change.extra > 0) record.extra = change.extra;
    };
}

PlayedLevel::~PlayedLevel() {
    // The player goes while stage, shell and diary are still whole; members are destroyed only
    // after this body.
    shell.container->removeAll();
    std::filesystem::remove_all(shell.installDirectory);
}

void PlayedLevel::showPlayer() {
    // An earlier player is not taken out of the container; whoever shows another has to do that
    // first.
    player = std::make_shared<GameLevelPlayer>(shell);
    player->onLevelGoOn = [this](std::uint32_t state, std::uint32_t ending) {
        diary += "won:" + std::to_string(state) + "," + std::to_string(ending) + " ";
    };
    player->onLevelExit = [this](std::int32_t index) {
        diary += "left:" + std::to_string(index) + " ";
    };
    player->onLevelError = [this](std::int32_t index) {
        diary += "missing:" + std::to_string(index) + " ";
    };
    shell.container->add(player);
}

void PlayedLevel::deliver(const SmallLevel& level) {
    const std::string path = "levels/" + level.codename + ".pack";
    if (shell.android)
        assetPack[path] = writePackage(level.content());
    else
        replaceFile(shell.installDirectory / "assets" / path, writePackage(level.content()));
}

void PlayedLevel::start(const SmallLevel& level) {
    if (!player) showPlayer();
    deliver(level);
    player->play(level.level());
    frames(1);
}

void PlayedLevel::startArranging(const SmallLevel& level) {
    start(level);
    ASSERT_TRUE(untilArranging());
    // Drops what the intro wrote, such as "saved ", so that tests see only what follows.
    diary.clear();
}

void PlayedLevel::frames(int count) {
    while (count-- > 0) {
        // Worked out anew for each frame, since the rate changes between clips and slides.
        const double seconds = 1 / stage.frameRate;
        speaker.advance(seconds);
        stage.frame(stage.now() + seconds);
    }
}

void PlayedLevel::seconds(double time) {
    // Only whole frames run, so the time may be passed by up to one of them.
    for (const double end = stage.now() + time; stage.now() < end;) frames(1);
}

bool PlayedLevel::frameUntil(const std::function<bool()>& reached) {
    for (int i = 0; i < 3000 && !reached(); ++i) frames(1);
    // Asks once more after the last frame, so the condition must not change anything itself.
    return reached();
}

bool PlayedLevel::untilArranging() {
    return frameUntil([this] { return player->playMode() == GameLevelPlayer::PLAY_MODE_SELECT; });
}

void PlayedLevel::tap(Point at) {
    const Point pixel = shell.container->toScreen() * at;
    stage.pointer(PointerAction::Press, pixel.x, pixel.y);
    stage.pointer(PointerAction::Release, pixel.x, pixel.y);
}

void PlayedLevel::drag(Point from, Point by) {
    const auto pointer = [&](PointerAction action, double way) {
        const Point pixel =
            shell.container->toScreen() * Point{from.x + way * by.x, from.y + way * by.y};
        stage.pointer(action, pixel.x, pixel.y);
    };
    constexpr int steps = 20;
    pointer(PointerAction::Press, 0);
    for (int step = 1; step <= steps; ++step) {
        // The cast keeps the fraction; whole numbers would give 0 until the last step. A drag of
        // -300 moves by 15 at each step.
        pointer(PointerAction::Move, double(step) / steps);
        frames(1);
    }
    pointer(PointerAction::Release, 1);
    // Gives the slide time to come to rest before anything looks at it.
    seconds(0.5);
}

NodeRef PlayedLevel::find(const std::string& name) const {
    return findIn(shell.picture, name);
}

bool PlayedLevel::shows(const std::string& name) const {
    const NodeRef found = find(name);
    if (!found) return false;
    // A node counts as shown only if all the nodes above it are visible too.
    for (const Node* node = found.get(); node; node = node->parent())
        if (!node->visible) return false;
    return true;
}

int PlayedLevel::frameOf(const std::string& clip) const {
    return std::dynamic_pointer_cast<Clip>(find(clip))->currentFrame();
}

int PlayedLevel::faceOf(const std::string& button) const {
    return find(button)->child<Clip>("b")->currentFrame();
}

Point PlayedLevel::centreOf(const std::string& name) const {
    const NodeRef node = find(name);
    // Goes by way of the screen and back, so that nodes at different depths can be compared in the
    // units that tap and drag use.
    if (node) return shell.container->toScreen().inverse() * (node->toScreen() * Point{});
    // Notes the failure and lets the test go on, as an ASSERT cannot stand in a function that
    // returns a value.
    ADD_FAILURE() << "There is no " << name;
    return {};
}

const std::vector<NodeRef>& PlayedLevel::levelLayer() const {
    // Depends on the order in which the player adds its children.
    return player->children().front()->children().front()->children();
}

std::shared_ptr<Clip> PlayedLevel::playingClip() const {
    // The scene comes first in the layer and the clip above it, so a lone node means that nothing
    // plays.
    return levelLayer().size() < 2 ? nullptr : std::dynamic_pointer_cast<Clip>(levelLayer()[1]);
}
