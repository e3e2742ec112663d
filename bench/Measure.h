// What the benchmarks share: a clock, and ways to make one figure of many.
#pragma once

#include <algorithm>
#include <chrono>
#include <functional>
#include <limits>
#include <utility>
#include <vector>

inline double milliseconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

// The shortest time that each of two things took. They are measured turn by turn, so that whatever
// else the machine does meanwhile weighs on both alike.
inline std::pair<double, double> shortest(int rounds, const std::function<double()>& ours,
                                          const std::function<double()>& theirs) {
    std::pair least{std::numeric_limits<double>::max(), std::numeric_limits<double>::max()};
    for (int round = 0; round < rounds; ++round)
        least = {std::min(least.first, ours()), std::min(least.second, theirs())};
    return least;
}

inline double median(std::vector<double> times) {
    const auto middle = times.begin() + times.size() / 2;
    std::ranges::nth_element(times, middle);
    return *middle;
}
