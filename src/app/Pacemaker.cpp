#include "app/Pacemaker.h"

#include <algorithm>
#include <utility>

namespace {

constexpr double longestDelay = 0.2; // after a longer one the game goes on where it was

} // namespace

void Pacemaker::tellTime(double now) {
    const double passed = now - std::exchange(told, now);
    if (resting()) {
        rested += passed;
        next = now;
        speaker.advance(passed); // what was still sounding comes to its end
    }
    stage.setRealTime(now - rested);
}

void Pacemaker::playFrames(double now) {
    tellTime(now);
    next = std::max(next, now - longestDelay);
    while (!resting()) {
        const double seconds = 1 / stage.frameRate;
        speaker.advance(seconds);
        stage.frame(stage.now() + seconds);
        next += seconds;
        if (next >= now) break;
    }
}
