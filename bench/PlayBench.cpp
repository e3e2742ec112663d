// How many times faster than it is watched the game runs when nobody draws it: the first level's
// intro, which lasts nearly a minute.
#include "Measure.h"
#include "rehearsal/Rehearsal.h"

#include <cstdio>

int main() {
    constexpr double watched = 50; // seconds
    double best = 0;
    for (int round = 0; round < 20; ++round) {
        Rehearsal rehearsal;
        rehearsal.beginInLevel("village");
        rehearsal.wait(1);
        best = std::max(best, 1000 * watched / milliseconds([&] { rehearsal.wait(watched); }));
    }
    std::printf(
        "Playing the first intro without drawing it is %.0f times faster than watching it\n", best);
}
