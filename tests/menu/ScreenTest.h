// A ScreenTest has a screen that comes with a package of its own, made of a few dots, and the
// player's hands: a finger and the keys of a remote control or a phone.
#pragma once

#include "audio/AudioController.h"
#include "device/Files.h"
#include "device/Speaker.h"
#include "screen/GameShell.h"
#include "utils/EndingStateManager.h"

#include <gtest/gtest.h>
#include <unistd.h>

inline Part part(std::string name, std::string symbol, float x = 0, float y = 0) {
    return {std::move(name), std::move(symbol), 1, 1, {{.x = x, .y = y}}};
}

// The clip is as long as its labels are many, but at least one frame: three labels give 3 frames,
// none gives 1. Parts are stretched to that end, whatever end they came with.
inline Definition clip(std::vector<Part> parts, std::vector<Label> labels = {}) {
    const int frames = std::max<int>(1, labels.size());
    for (Part& part : parts) part.to = frames;
    return std::make_shared<const Timeline>(
        Timeline{.frames = frames, .labels = std::move(labels), .parts = std::move(parts)});
}

struct ScreenTest : testing::Test {
    // The members below are already built when this body runs, so the shell can be filled in here.
    // The process number keeps test programs that run side by side out of each other's directory.
    ScreenTest(const std::string& package, const PackageContent& content) {
        shell.container = std::make_shared<Node>();
        shell.container->scaleX = shell.container->scaleY = 0.5;
        stage.root().add(shell.container);
        shell.installDirectory = testing::TempDir() + package + "-" + std::to_string(::getpid());
        std::filesystem::create_directories(shell.installDirectory / "assets");
        replaceFile(shell.installDirectory / "assets" / (package + packageExtension),
                    writePackage(content));
    }

    // Empties the container while the stage and the audio still exist; members are destroyed only
    // after this body.
    ~ScreenTest() override {
        shell.container->removeAll();
        std::filesystem::remove_all(shell.installDirectory);
    }

    void frames(int count) {
        while (count-- > 0) stage.frame(stage.now() + 1. / 60);
    }

    // In the units of the content.
    void pointer(PointerAction action, double x, double y = 640) {
        // The container is shown at half size, so 1136, 640 becomes 568, 320, the middle of the
        // stage.
        stage.pointer(action, x / 2, y / 2);
    }
    void tap(double x, double y = 640) {
        pointer(PointerAction::Press, x, y);
        frames(1);
        pointer(PointerAction::Release, x, y);
    }
    // Leaves the finger down: a test that wants it lifted has to send the Release itself.
    void pull(double by) {
        pointer(PointerAction::Press, 1136);
        pointer(PointerAction::Move, 1136 + by);
        frames(1);
    }
    // Sends no key up. The 60 frames make one second.
    void press(Key key) {
        stage.key(key, true);
        frames(60);
    }

    // The order counts: audio and shell take references to members declared above them.
    const std::unique_ptr<Speaker> speaker = silentSpeaker();
    Stage stage{1136, 640};
    AudioController audio{stage.classes, *speaker, stage.tweens};
    EndingStateManager endings{2};
    ProgressRecord record;
    SiriController remote;
    GameShell shell{stage, audio, remote, endings, record};
    std::string reports;
};
