// The game in its window, on the machine's own clock.

#include "app/MainGameApp.h"
#include "device/Files.h"
#include "device/FolderLock.h"
#include "device/Log.h"
#include "device/Speaker.h"
#include "device/System.h"
#include "device/Window.h"

#include <CLI/CLI.hpp>
#include <chrono>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

using Moment = std::chrono::time_point<Clock, Seconds>;

constexpr Seconds resting{0.05};
constexpr Seconds early{0.004}; // so that the screen, which has a rhythm of its own, sets the pace
constexpr Seconds longestDelay{0.2}; // after a longer one the game goes on where it was

// Lets the frames of the game come in their time until the player closes the window.
void run(Window& window, Stage& stage, Speaker& speaker, MainGameApp& game) {
    bool open = true;
    window.onClose = [&] { open = false; };
    window.onHidden = [&] { game.deactivateHandler(); };
    window.onShown = [&] { game.activateHandler(); };
    window.onPointer = [&](PointerAction action, double x, double y) {
        stage.pointer(action, x, y);
    };
    window.onKey = [&](Key key, bool pressed) { return stage.key(key, pressed); };

    Moment due = Clock::now();
    while (open) {
        window.readEvents();
        if (stage.frameRate <= 0) {
            std::this_thread::sleep_for(resting);
            due = Clock::now();
            continue;
        }
        std::this_thread::sleep_until(due - early);
        due = std::max(due, Moment(Clock::now() - longestDelay));
        // A machine too slow to draw every frame leaves some out, and the game keeps its time.
        do {
            const double seconds = 1 / stage.frameRate;
            speaker.advance(seconds);
            stage.frame(stage.now() + seconds);
            due += Seconds(seconds);
        } while (due < Clock::now() && stage.frameRate > 0);
        stage.draw(window.canvas());
        window.present();
    }
}

} // namespace

int main(int count, char** words) try {
    Platform platform{.installDirectory = installDirectory(),
                      .storageDirectory = storageDirectory()};
    CLI::App app("Tovarin, a puzzle game that is a story.");
    const auto beTelevision = [&](std::int64_t) {
        platform.operatingSystem = "tvOS";
        platform.android = false;
    };
    app.add_flag("--tv", beTelevision, "the game for a TV, played with a remote control");
    CLI11_PARSE(app, count, words);

    const FolderLock lock(platform.storageDirectory);
    if (lock.heldByAnother()) {
        debugLog("Tovarin is already running in another window.");
        return 1;
    }

    Window window("Tovarin", 1280, 720);
    const auto speaker = openSpeaker();
    Stage stage(1280, 720);
    MainGameApp game(stage, *speaker, platform);
    run(window, stage, *speaker, game);
} catch (const std::exception& error) {
    showMessage(error.what());
    return 1;
}
