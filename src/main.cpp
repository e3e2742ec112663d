// The game in its window, on the machine's own clock.

#include "app/FirstLevels.h"
#include "device/Speaker.h"
#include "device/Window.h"

#include <chrono>
#include <iostream>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

constexpr double longestFrame = 0.1; // after a pause of the machine the game goes on, not ahead
constexpr Seconds resting{0.05};
constexpr Seconds early{0.004}; // so that the screen, which has a rhythm of its own, sets the pace

// Lets the frames of the game come in their time until the player closes the window.
void run(Window& window, Stage& stage, Speaker& speaker) {
    bool open = true;
    window.onClose = [&] { open = false; };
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

int main() try {
    Window window("Tovarin", 1280, 720);
    const auto speaker = openSpeaker();
    Stage stage(1280, 720);
    FirstLevels game(stage, *speaker);
    run(window, stage, *speaker);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
