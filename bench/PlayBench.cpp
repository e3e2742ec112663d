// How many times faster than it is watched the game runs when nobody draws it: the first level's
// intro, which lasts nearly a minute.

#include "rehearsal/Rehearsal.h"

#include <chrono>
#include <iostream>

int main() {
    constexpr int rounds = 20;
    double best = 0;
    for (int round = 0; round < rounds; ++round) {
        Rehearsal rehearsal;
        rehearsal.beginInLevel("village");
        rehearsal.wait(1);
        constexpr double watched = 50;
        const auto start = std::chrono::steady_clock::now();
        rehearsal.wait(watched);
        const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
        best = std::max(best, watched / taken.count());
    }
    std::cout << "playing without drawing is " << std::lround(best)
              << " times faster than real time\n";
}
