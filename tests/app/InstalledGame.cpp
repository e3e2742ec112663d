/*
 * Lays out a miniature game in a temporary folder and runs it without a screen or a real clock.
 * The constructor writes packages, settings and the list of levels through installAfresh. A test
 * may then change those files before start builds a new stage and game on them. From there time
 * passes only through frame, which the waiting functions repeat, while screen, darkness and shown
 * read the result off the stage. The destructor ends the game and deletes the folder.
 */
#include "InstalledGame.h"

#include "data/Amf3.h"
#include "data/Zlib.h"
#include "device/Files.h"

#include <cstdlib>
#include <fstream>

namespace fs = std::filesystem;

namespace {

Part part(const std::string& name, const std::string& symbol, float x = 0) {
    return {name, symbol, 1, 1, {{.x = x}}};
}

Definition clip(Timeline timeline) {
    return std::make_shared<const Timeline>(std::move(timeline));
}

PackageContent screenOf(const std::string& name, std::vector<Part> parts = {}) {
    return {name, {{name, clip({.parts = std::move(parts)})}}};
}

// With the buttons that lead to a new beginning.
PackageContent titleScreen() {
    return {"home",
            {{"Face", clip({})},
             {"Round", clip({.parts = {part("", "Face")}})},
             {"DropDown", clip({.parts = {part("b_clear", "Round")}})},
             {"HomeClearAlert", clip({.parts = {part("b_accept", "Round")}})},
             {"home", clip({.parts = {part("settings", "DropDown")}})}}};
}

PackageContent levelMap() {
    std::vector<Part> levels;
    // They stand side by side: level_1 at 0, level_2 at 693 and level_5 at 2772.
    for (int index = 0; index < 5; ++index)
        levels.push_back(part("level_" + std::to_string(index + 1), "Button", 693 * index));
    return {"menu",
            {{"Button", clip({})},
             {"Levels", clip({.parts = std::move(levels)})},
             {"menu", clip({.parts = {part("levels", "Levels"), part("b_settings", "Button"),
                                      part("b_gal", "Button")}})}}};
}

PackageContent gallery() {
    return {"gallery",
            {{"Frame", clip({})},
             {"Wall", clip({.parts = {part("picture_1", "Frame")}})},
             {"gallery", clip({.parts = {part("thumbnails", "Wall")}})}}};
}

// At 30 frames a second the intro's 100000 frames last some 55 minutes, so it doesn't run out
// during a test.
PackageContent levelOf(const std::string& codename) {
    return {"Scene_" + codename,
            {{"Scene_" + codename, clip({})},
             {"Anm_" + codename + "_intro", clip({.frames = 100000})}}};
}

} // namespace

// In memory where the system offers that, since the tests write a lot and keep nothing.
fs::path makeFolder() {
    const fs::path memory = "/dev/shm";
    const fs::path place = fs::exists(memory) ? memory : fs::temp_directory_path();
    // mkdtemp writes the final name over the six X in place, so it needs a string of our own that
    // it may change.
    std::string pattern = place / "tovarin-game-XXXXXX";
    return mkdtemp(pattern.data());
}

// The folder exists by now, since member initialisers run before this body. The stage and the game
// stay null until start.
InstalledGame::InstalledGame() {
    installAfresh();
}

// Storage lies in the same folder, so the player's record goes too. So do lines added by set,
// which would otherwise pile up from case to case.
void InstalledGame::installAfresh() const {
    fs::remove_all(folder);
    fs::create_directories(phone.installDirectory / "assets/home");
    fs::create_directories(phone.installDirectory / "assets/levels");
    fs::create_directories(phone.storageDirectory);
    set("version test");

    // The order of the rows is the order of the levels: "one" has index 0, and the endings have 3
    // and 4.
    std::vector<Value> rows;
    for (const char* codename : {"one", "two", "final", "ending1", "ending2"}) {
        rows.push_back(Level{codename}.toObject());
        install(std::string("levels/") + codename, levelOf(codename));
    }
    replaceFile(phone.installDirectory / "cfg.qnt", compress(writeAmf3(Value::vector(rows))));

    // Twice the 1136 by 640 of the stage in each direction. Both overlays can share the image
    // because they differ only in name.
    const auto black = Image::plain({0, 0, 0, 255}, {0, 0, 2272, 1280});
    install("application", {"", {{"BlackOverlaySprite", black}, {"DarkOverlaySprite", black}}});
    install("splash", {"", {{"SplashScreen", clip({})}}});
    install("common", common());
    install("home/home", titleScreen());
    for (const char* ending : {"home_0", "home_1", "home_2"})
        install(std::string("home/") + ending, screenOf(ending));
    install("settings", screenOf("settings", {part("b_clear", "Round")}));
    install("menu", levelMap());
    install("gallery", gallery());
}

InstalledGame::~InstalledGame() {
    // The game has to go before its files do, and before the stage and speaker that it was given.
    game = nullptr;
    fs::remove_all(folder);
}

// Static and apart from installAfresh, so that a test can add to this content and install the
// whole again.
PackageContent InstalledGame::common() {
    return {"",
            {{"card", Image::plain({}, {-500, -300, 1000, 300})},
             {"PictureUnlocked", clip({.parts = {part("", "card")}})}}};
}

// The name may contain a folder, as in "home/home", but that folder must exist already. A package
// of the same name is replaced as a whole.
void InstalledGame::install(const std::string& package, const PackageContent& content) const {
    replaceFile(phone.installDirectory / "assets" / (package + packageExtension),
                writePackage(content));
}

void InstalledGame::remove(const std::string& package) const {
    fs::remove(phone.installDirectory / "assets" / (package + packageExtension));
}

void InstalledGame::set(const std::string& line) const {
    // Appending creates the file at the first call and keeps the earlier lines at later ones.
    std::ofstream(phone.installDirectory / "installation", std::ios::app) << line << '\n';
}

void InstalledGame::remember(const ProgressRecord& record) const {
    ProgressFile(phone.storageDirectory).write(record);
}

ProgressRecord InstalledGame::remembered() const {
    // Throws when there is no record to read, which fails the test.
    return ProgressFile(phone.storageDirectory).read().value();
}

void InstalledGame::start(const Platform& platform) {
    // The old game must end before the next line destroys the stage it runs on. Files stay as they
    // are, so a second start is like another launch by the same player.
    game = nullptr;
    stage = std::make_unique<Stage>(1136, 640);
    game = std::make_unique<MainGameApp>(*stage, *speaker, platform);
}

void InstalledGame::startAtHome(const ProgressRecord& record, const Platform& platform) {
    remember(record);
    start(platform);
    ASSERT_TRUE(arriveAt("home"));
    // The title screen arrives under a fully black overlay, which is gone after this time. A
    // failed assertion above leaves only this function, not the test that called it.
    wait(1.2);
}

void InstalledGame::frame() {
    // Asked anew for each frame, since the game changes the rate. It must not be 0, as it is after
    // deactivateHandler, because the step would then be infinite.
    const double seconds = 1 / stage->frameRate;
    speaker->advance(seconds);
    stage->frame(stage->now() + seconds);
}

void InstalledGame::wait(double seconds) {
    // The end is a millisecond early so that rounding can't cost an extra frame: 0.1 seconds are
    // three frames of a thirtieth, even if their sum falls just short of 0.1.
    for (const double end = stage->now() + seconds - 0.001; stage->now() < end;) frame();
}

bool InstalledGame::waitUntil(const std::function<bool()>& so, double limit) {
    // The condition is tried before each frame, so one that holds already takes no time. The
    // return tries it once more, for the frame that reached the limit.
    for (const double end = stage->now() + limit; stage->now() < end && !so();) frame();
    return so();
}

bool InstalledGame::arriveAt(const std::string& name, double limit) {
    return waitUntil([&] { return screen() == name; }, limit);
}

std::string InstalledGame::screen() const {
    const NodeRef& now = flow().currentScreen();
    // A current screen that isn't on the stage counts as none. With null ruled out here, a screen
    // that the game hasn't made, and which is therefore null, can't match below.
    if (!now || !now->stage()) return "";
    if (now == flow().homeScreen) return "home";
    if (now == flow().menuScreen) return "menu";
    if (now == flow().galleryScreen) return "gallery";
    if (now == flow().settingsScreen) return "settings";
    if (now == flow().levelPlayer) return "level";
    return "splash";
}

double InstalledGame::darkness() const {
    // No overlay on the stage means full brightness.
    const NodeRef overlay = shown("BlackOverlaySprite");
    return overlay ? overlay->alpha : 0;
}

NodeRef InstalledGame::shown(std::string_view name, const Node* within) const {
    // Goes depth first: a child, then all below it, then the next child. The first match wins, and
    // the starting node itself is not considered.
    for (const NodeRef& child : (within ? *within : stage->root()).children()) {
        if (child->name == name) return child;
        if (const NodeRef found = shown(name, child.get())) return found;
    }
    return nullptr;
}
