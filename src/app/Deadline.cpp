/*
 * Runs a timer that an answer must stop before it fires; copies of a deadline share that timer, so
 * callbacks for success and failure can each hold one.
 */
#include "app/Deadline.h"

#include "device/Log.h"

Deadline::Deadline(Tweens& tweens, std::string line, std::function<void()> missed)
    : timer(tweens.after(seconds, [line = std::move(line), missed = std::move(missed)] {
        debugLog(line);
        missed();
    })) {}

bool Deadline::meet() const {
    // The timer has stopped either because it fired or because an earlier answer killed it.
    if (!timer->running()) return false;
    timer->kill();
    return true;
}

std::function<void()> inTime(Tweens& tweens, std::string line, std::function<void()> go) {
    return [deadline = Deadline(tweens, std::move(line), go), go] {
        if (deadline.meet()) go();
    };
}
