// Another program takes as long as the machine lets it, so a test waits for what it does.
#pragma once

#include <chrono>
#include <functional>
#include <thread>

// Waits until something is so; whether it came to it. The limit is far beyond what a busy machine
// needs. What is done meanwhile is done again and again, so it must do no harm once too often.
inline bool waitUntil(const std::function<bool()>& so,
                      const std::function<void()>& meanwhile = {}) {
    using namespace std::chrono;
    for (const auto end = steady_clock::now() + 90s; !so(); std::this_thread::sleep_for(100ms)) {
        if (steady_clock::now() > end) return false;
        if (meanwhile) meanwhile();
    }
    return true;
}
