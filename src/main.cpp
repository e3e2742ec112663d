// The game in its window, on the machine's own clock.

#include "app/MainGameApp.h"
#include "device/Files.h"
#include "device/Speaker.h"
#include "device/System.h"
#include "device/Window.h"

#include <CLI/CLI.hpp>
#include <chrono>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr double longestFrame = 0.1; // after a pause of the machine the game goes on, not ahead
constexpr Seconds resting{0.05};
constexpr Seconds early{0.004}; // so that the screen, which has a rhythm of its own, sets the pace

// Lets the frames of the game come in their time until the player closes the window.
void run(Window& window, Stage& stage, Speaker& speaker, MainGameApp& game) {
    bool open = true;
    window.onClose = [&] { open = false; };
    window.onHidden = [&] { game.deactivateHandler(); };
    window.onShown = [&] { game.activateHandler(); };
    window.onPointer = [&](PointerAction action, double x, double y) {
        stage.pointer(action, x, y);
    };
    window.onKey = [&](Key key, bool pressed) { stage.key(key, pressed); };

    auto last = Clock::now();
    std::chrono::time_point<Clock, Seconds> due = last;
    while (open) {
        window.readEvents();
        if (stage.frameRate <= 0) {
            std::this_thread::sleep_for(resting);
            due = last = Clock::now();
            continue;
        }
        const Seconds frame{1 / stage.frameRate};
        std::this_thread::sleep_until(due - early);
        const auto now = Clock::now();
        due = std::max(due + frame, std::chrono::time_point<Clock, Seconds>(now));
        const double passed = std::min(Seconds(now - last).count(), longestFrame);
        last = now;
        speaker.advance(passed);
        stage.frame(stage.now() + passed);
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

    Window window("Tovarin", 1280, 720);
    const auto speaker = openSpeaker();
    Stage stage(1280, 720);
    MainGameApp game(stage, *speaker, platform);
    run(window, stage, *speaker, game);
} catch (const std::exception& error) {
    showMessage(error.what());
    return 1;
}
