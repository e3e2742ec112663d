// The game in its window, on the machine's own clock.

#include "app/MainGameApp.h"
#include "app/Pacemaker.h"
#include "device/Files.h"
#include "device/FolderLock.h"
#include "device/Log.h"
#include "device/PhoneSpeaker.h"
#include "device/System.h"
#include "device/Window.h"

#include <CLI/CLI.hpp>
#include <chrono>
#include <utility>

namespace {

// In seconds.
constexpr double early = 0.004; // so that the screen, which has a rhythm of its own, sets the pace
constexpr double nap = 0.05;    // of a game that rests

// Plays the game until the player closes the window.
void run(Window& window, Stage& stage, Speaker& speaker, MainGameApp& game) {
    // Seconds since run() began, on a clock that doesn't jump when the time of day is set.
    const auto now = [start = std::chrono::steady_clock::now()] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    };
    Pacemaker pacemaker(stage, speaker);
    bool open = true, pictureIsStale = false;
    // This only sets the flag, so the round under way is still finished before the loop ends.
    window.onClose = [&] { open = false; };
    window.onUncovered = [&] { pictureIsStale = true; };
    window.onDeactivate = [&] {
        game.deactivateHandler();
        pictureIsStale = true; // a level now has its pause layer
    };
    window.onActivate = [&] {
        pacemaker.tellTime(now());
        game.activateHandler();
    };
    window.onPointer = [&](PointerAction action, double x, double y) {
        stage.pointer(action, x, y);
    };
    window.onKey = [&](Key key, bool pressed) { return stage.key(key, pressed); };

    while (open) {
        // With a frame due at 10.033 and the time at 10.020, this passes 0.009 seconds; closer to
        // the frame than `early`, the value is negative.
        window.readEvents(pacemaker.resting() ? nap : pacemaker.due() - early - now());
        pacemaker.playFrames(now());
        // The exchange stands first so that the flag is cleared in every round, whether the game
        // rests or not. A resting game is drawn only if its picture was stale.
        if (!std::exchange(pictureIsStale, false) && pacemaker.resting()) continue;
        stage.draw(window.canvas());
        window.present();
    }
}

} // namespace

// The try spans the whole body, so the window, the game and the lock are already destroyed when
// the handler shows its message.
int main(int count, char** words) try {
    Platform platform{.installDirectory = installDirectory(),
                      .storageDirectory = storageDirectory()};
    CLI::App app("Tovarin, a puzzle game that is a story.");
    // CLI11 calls this while it parses, so the platform is settled before the speaker and the game
    // depend on it.
    const auto beTelevision = [&](std::int64_t) {
        platform.operatingSystem = "tvOS";
        platform.android = false;
    };
    app.add_flag("--tv", beTelevision, "the game for a TV, played with a remote control");
    CLI11_PARSE(app, count, words);

    // Taken before the window opens and held until main ends, so that a second game ends here
    // without having touched the stage or the speaker.
    const FolderLock lock(platform.storageDirectory);
    if (lock.heldByAnother()) {
        debugLog("Tovarin is already running in another window.");
        return 1;
    }

    Window window("Tovarin", 1280, 720);
    std::unique_ptr<Speaker> speaker = openSpeaker();
    // The PhoneSpeaker takes over the speaker that was opened. This must happen before the game is
    // given *speaker, which would otherwise be the inner one.
    if (platform.android) speaker = std::make_unique<PhoneSpeaker>(std::move(speaker));
    Stage stage(1280, 720);
    // Declared last and so destroyed first, while the stage and the speaker that it was given
    // still exist.
    MainGameApp game(stage, *speaker, platform);
    run(window, stage, *speaker, game);
} catch (const std::exception& error) {
    showMessage(error.what());
    return 1;
}
