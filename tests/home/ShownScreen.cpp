/*
 * Puts the home or the settings screen on a stage that a test can drive, with the real packages
 * but in silence. Whatever happens goes into one diary: names of sounds from Listening,
 * achievements and the callbacks of the screen. showHome() or showSettings() has to come before
 * find(), which starts at the screen they made.
 */
#include "ShownScreen.h"

#include "device/Files.h"
#include "stage/Picture.h"

namespace {

// Plays nothing, and notes the name of every sound.
class Listening : public Speaker {
public:
    Listening(const ClassSpace& classes, std::string& diary)
        : classes(classes)
        , diary(diary) {}

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override {
        // The sound is looked up by pointer among all the names. What follows the first underscore
        // is noted, or the whole name if there is none, since npos + 1 is 0.
        for (const std::string& name : classes.names())
            if (classes.sound(name) == sound) diary += name.substr(name.find('_') + 1) + " ";
        return silence->play(std::move(sound), start, repeats, mix);
    }
    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override {
        return silence->play(std::move(generator), mix);
    }
    void advance(double seconds) override { silence->advance(seconds); }

private:
    const ClassSpace& classes;
    std::string& diary;
    const std::unique_ptr<Speaker> silence = silentSpeaker();
};

} // namespace

ShownScreen::ShownScreen()
    : speaker(std::make_unique<Listening>(stage.classes, diary))
    , audio(stage.classes, *speaker, stage.tweens) {
    shell.container = std::make_shared<Node>();
    // At half size the point 1136, 640 of the container lies at 568, 320 on the stage.
    shell.container->scaleX = shell.container->scaleY = 0.5;
    stage.root().add(shell.container);
    shell.darkOverlay = std::make_shared<Picture>(Image::plain({}, {0, 0, 2272, 1280}));
    stage.registry.write("unlockAchievement",
                         UnlockAchievement([this](const std::string& key) { diary += key + " "; }));
    open("common");
}

ShownScreen::~ShownScreen() {
    // Takes the screen off the stage while the members it works with still exist.
    shell.container->removeAll();
}

std::shared_ptr<Clip> ShownScreen::open(const std::string& package) {
    const auto file = installDirectory() / "assets" / (package + packageExtension);
    // The fixture keeps the package; the caller gets only its root.
    packages.push_back(
        std::make_shared<Package>(readPackage(readFile(file), package), stage.classes));
    return packages.back()->root();
}

void ShownScreen::showHome() {
    stage.frameRate = 30;
    // Has to be set before the package is opened, which makes the root; otherwise the cast below
    // would give null.
    stage.classes.makers["home"] = [this](auto timeline) {
        return std::make_shared<Home>(std::move(timeline), shell);
    };
    home = std::dynamic_pointer_cast<Home>(open("home/home"));
    home->version = "1.0-beta2";
    home->onPlay = [this] { diary += "play! "; };
    home->onClear = [this] { diary += "clear! "; };
    home->onLink = [this](const std::string& address) { diary += address + " "; };
    home->twiUrl = "news";
    home->ytUrl = "trailer";
    shell.container->add(home);
    wait(0.1);
}

void ShownScreen::showSettings() {
    shell.tvOS = true;
    // Opened for what it brings into stage.classes; its root is not used.
    open("home/home");
    stage.classes.makers["settings"] = [this](auto timeline) {
        return std::make_shared<Settings>(std::move(timeline), shell);
    };
    settings = std::dynamic_pointer_cast<Settings>(open("settings"));
    settings->onBack = [this] { diary += "back! "; };
    settings->onClear = [this] { diary += "clear! "; };
    shell.container->add(settings);
    wait(1);
}

// Seconds of 0 stand for one frame at the stage's own rate, a thirtieth of a second at 30.
void ShownScreen::frames(int count, double seconds) {
    while (count-- > 0) stage.frame(stage.now() + (seconds > 0 ? seconds : 1 / stage.frameRate));
}

void ShownScreen::point(PointerAction action, Point at) {
    const Point pixel = shell.container->toScreen() * at;
    stage.pointer(action, pixel.x, pixel.y);
}

void ShownScreen::tap(const Node& button) {
    // Aims at the middle of the first child, so a button needs at least one. No frame passes
    // between press and release.
    const Rect place = button.children().front()->bounds();
    const Point pixel =
        button.toScreen() * Point{place.x + place.width / 2, place.y + place.height / 2};
    stage.pointer(PointerAction::Press, pixel.x, pixel.y);
    stage.pointer(PointerAction::Release, pixel.x, pixel.y);
}

void ShownScreen::key(Key key) {
    stage.key(key, true);
    stage.key(key, false);
}

NodeRef ShownScreen::find(const std::string& path) const {
    NodeRef node = home ? NodeRef(home) : NodeRef(settings);
    // For settings/b the first round finds settings and the second b, after which at is npos. A
    // missing child ends the walk, and the result is null.
    for (std::size_t at = 0; node && at != path.npos;) {
        const std::size_t end = path.find('/', at);
        node = node->child(path.substr(at, end - at));
        at = end == path.npos ? end : end + 1;
    }
    return node;
}
