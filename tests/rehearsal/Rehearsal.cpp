/*
 * Runs the app on a stage of its own and drives it from the lines of a script. Beginning writes
 * the progress to a temporary folder and then makes the app on it; beginInLevel also goes through
 * the screens up to the level player. Waits, taps and drags all pass through frame, which moves
 * sound and stage on by the same step. Pictures are drawn only when they are asked for.
 */
#include "rehearsal/Rehearsal.h"

#include "app/LevelTableFile.h"
#include "data/DataError.h"
#include "device/Files.h"
#include "rehearsal/ContactSheet.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace {

const std::map<std::string, Key, std::less<>> keys = {
    {"back", Key::Back}, {"menu", Key::Menu},   {"select", Key::Select}, {"play", Key::PlayPause},
    {"left", Key::Left}, {"right", Key::Right}, {"up", Key::Up},         {"down", Key::Down}};

Platform platformOf(const DataNode& line, std::size_t place) {
    return line.has(place) && line.word(place) == "tv" ? Platform{"tvOS", false} : Platform{};
}

std::filesystem::path makeStorage() {
    // mkdtemp writes the name it has chosen over the X's, so the pattern must be a string that can
    // be changed.
    std::string pattern = std::filesystem::temp_directory_path() / "tovarin-rehearsal-XXXXXX";
    if (!mkdtemp(pattern.data())) throw DataError("There is no place for a storage folder");
    return pattern;
}

// Goes depth first and skips a hidden node with all that is below it, so a visible child of a
// hidden parent isn't found.
NodeRef seenIn(const Node& node, std::string_view name) {
    for (const NodeRef& child : node.children()) {
        if (!child->visible) continue;
        if (child->name == name) return child;
        if (const NodeRef found = seenIn(*child, name)) return found;
    }
    return nullptr;
}

} // namespace

Rehearsal::Rehearsal(std::unique_ptr<Speaker> speaker, std::filesystem::path folder)
    : storage(makeStorage())
    , speaker(std::move(speaker))
    , folder(std::move(folder)) {}

Rehearsal::~Rehearsal() {
    // The game must be gone before its folder is, as it may still use the files there.
    game = nullptr;
    std::filesystem::remove_all(storage);
}

void Rehearsal::begin(const ProgressRecord& progress, Platform platform) {
    // Written before the app is made, so that the app finds this progress when it starts. The two
    // folders replace whatever the caller's platform had.
    ProgressFile(storage).write(progress);
    platform.installDirectory = installDirectory();
    platform.storageDirectory = storage;
    game = std::make_unique<MainGameApp>(stage, *speaker, platform);
}

void Rehearsal::beginInLevel(const std::string& codename, const Platform& platform,
                             std::uint32_t extras) {
    const auto levels = readLevelTableFile(installDirectory() / "cfg.qnt");
    const auto level = std::ranges::find(levels, codename, &Level::codename);
    if (level == levels.end()) throw DataError("There is no level " + codename);
    // The last level before the finals: with 20 levels and 3 finals it would be 16. Progress stops
    // there even when a final is asked for.
    const std::uint32_t last = levels.size() - GameShell::numFinals - 1;
    const std::uint32_t index = level->index;
    // levelIntro stays one behind the level, as for a player who has just got there. The cast
    // comes before the subtraction, so level 0 gives -1 and doesn't wrap round.
    begin({.level = std::min(index, last),
           .levelIntro = std::int32_t(std::min(index, last)) - 1,
           .extra = extras},
          platform);

    const GameFlow& flow = game->gameFlow();
    waitUntil([&] { return flow.homeScreen && flow.currentScreen() == flow.homeScreen; });
    flow.homeScreen->onPlay();
    // For level 0, play on the home screen leads straight to the level player; other levels are
    // chosen in the menu.
    if (index > 0) {
        arriveAt(flow.menuScreen);
        flow.menuScreen->onPlay(index);
    }
    arriveAt(flow.levelPlayer);
}

void Rehearsal::arriveAt(const std::shared_ptr<Node>& screen) {
    if (!waitUntil([&] { return game->gameFlow().currentScreen() == screen; }, 10))
        throw DataError("The game doesn't get to where the rehearsal begins");
}

void Rehearsal::frame() {
    const double seconds = 1 / stage.frameRate;
    speaker->advance(seconds);
    stage.frame(stage.now() + seconds);
    if (onFrame) onFrame();
}

void Rehearsal::wait(double seconds) {
    // The small margin takes up rounding in the summed frame times, which could otherwise add a
    // frame at the end.
    for (const double end = stage.now() + seconds; stage.now() < end - 0.001;) frame();
}

bool Rehearsal::waitUntil(const std::function<bool()>& so, double limit) {
    // The condition is asked before each frame, so nothing advances if it already holds. It is
    // asked once more at the end, so what the last frame brought about still counts.
    for (const double end = stage.now() + limit; stage.now() < end && !so();) frame();
    return so();
}

void Rehearsal::tap(double x, double y) {
    stage.pointer(PointerAction::Move, x, y);
    stage.pointer(PointerAction::Press, x, y);
    // The finger stays down for two frames, so that the game has time to see the press before the
    // release.
    frame();
    frame();
    stage.pointer(PointerAction::Release, x, y);
    frame();
}

void Rehearsal::drag(Point from, Point to, double seconds) {
    stage.pointer(PointerAction::Move, from.x, from.y);
    stage.pointer(PointerAction::Press, from.x, from.y);
    // At 60 frames a second, 0.3 seconds make 18 steps. There is always at least one, so even a
    // drag of no length in time arrives at its end.
    const int steps = std::max(1, static_cast<int>(std::lround(seconds * stage.frameRate)));
    for (int step = 1; step <= steps; ++step) {
        const double way = double(step) / steps;
        stage.pointer(PointerAction::Move, std::lerp(from.x, to.x, way),
                      std::lerp(from.y, to.y, way));
        frame();
    }
    stage.pointer(PointerAction::Release, to.x, to.y);
    frame();
}

NodeRef Rehearsal::seen(std::string_view name) {
    return seenIn(stage.root(), name);
}

Bytes Rehearsal::look() {
    offscreen.canvas().clear({0, 0, 0, 255});
    stage.draw(offscreen.canvas());
    return offscreen.pixels();
}

// The leading colons call the free function, which the member of the same name would otherwise
// hide.
void Rehearsal::savePicture(const std::filesystem::path& path) {
    ::savePicture(path, 1280, 720, look());
}

void Rehearsal::saveSheet(const std::filesystem::path& path, double seconds, double every) {
    ContactSheet sheet(4, 3);
    // Both ends are included: 60 seconds with one still each second give 61 stills, each followed
    // by a wait.
    for (int count = 0; count <= seconds / every; ++count) {
        sheet.add(look());
        wait(every);
    }
    sheet.save(path);
}

void Rehearsal::perform(const DataNode& script) {
    for (const DataNode& line : script.children()) {
        const std::string& word = line.word(0);
        if (word == "splash") {
            begin({}, platformOf(line, 1));
        } else if (word == "level") {
            beginInLevel(line.word(1, "the level's folder"), platformOf(line, 2));
        } else {
            // A script that names no beginning gets one at its first other line.
            if (!game) beginInLevel("village");
            perform(word, line);
        }
    }
}

void Rehearsal::perform(const std::string& word, const DataNode& line) {
    // Reading through these two leaves each argument alone until a command needs it.
    const auto number = [&](std::size_t index) { return line.number(index); };
    const auto pictureFile = [&] { return folder / (line.word(1, "a name") + ".png"); };
    if (word == "wait") {
        wait(number(1));
    } else if (word == "tap") {
        tap(number(1), number(2));
    } else if (word == "drag") {
        drag({number(1), number(2)}, {number(3), number(4)}, line.has(5) ? number(5) : 0.3);
    } else if (word == "key") {
        const auto key = keys.find(line.word(1));
        if (key == keys.end()) line.fail("a key that there is");
        // No frame passes here, so the script has to wait before the effect of the key can be
        // seen.
        stage.key(key->second, true);
        stage.key(key->second, false);
    } else if (word == "picture") {
        savePicture(pictureFile());
    } else if (word == "sheet") {
        saveSheet(pictureFile(), number(2), line.has(3) ? number(3) : 1);
    } else {
        line.fail("wait, tap, drag, key, picture or sheet");
    }
}
