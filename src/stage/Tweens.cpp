/*
 * Keeps the running tweens and moves their numbers as `advance` lets time pass. In each round,
 * tweens whose delay is over are started, then all started ones take a step, and finally those
 * that are over leave the list. Starting takes the same properties away from other started tweens
 * and reads the value to move from. Rounds go over a copy of the list, because the functions
 * called on the way may add tweens.
 */
#include "stage/Tweens.h"

#include <algorithm>
#include <tweeny/easing.h>

namespace {

float curve(const auto& easing, double t) {
    return easing.run(t, 0.f, 1.f);
}

} // namespace

double linear(double t) {
    return t;
}
double quadraticOut(double t) {
    return curve(tweeny::easing::quadraticOut, t);
}
double cubicOut(double t) {
    return curve(tweeny::easing::cubicOut, t);
}
double exponentialOut(double t) {
    return curve(tweeny::easing::exponentialOut, t);
}

// The address serves as owner too, so `killOf(&number)` ends its tweens.
Property property(double& number) {
    return {&number, &number, [&number] { return number; },
            [&number](double value) { number = value; }};
}

// Lets go of the functions at once, with whatever they keep alive; the tween itself stays listed
// until the end of the next `advance`.
void Tween::kill() {
    over = true;
    motions.clear();
    options = {};
}

TweenRef Tweens::move(std::vector<TweenTarget> targets, double seconds, TweenOptions options) {
    auto tween = std::make_shared<Tween>();
    for (TweenTarget& target : targets)
        tween->motions.push_back({std::move(target.property), 0, target.to});
    tween->seconds = seconds;
    tween->options = std::move(options);
    all.push_back(tween);
    return tween;
}

TweenRef Tweens::move(Property property, double to, double seconds, TweenOptions options) {
    return move({{std::move(property), to}}, seconds, std::move(options));
}

// Without motions and with a length of 0, it is done in the same step in which its delay runs out.
TweenRef Tweens::after(double seconds, std::function<void()> call) {
    return move({}, 0, {.delay = seconds, .onComplete = std::move(call)});
}

void Tweens::drop(const TweenRef& tween, const std::function<bool(const Property&)>& which) {
    const auto dropped = std::erase_if(
        tween->motions, [&](const Tween::Motion& motion) { return which(motion.property); });
    // Ends only a tween that has lost something here; one from `after` never had motions and must
    // go on waiting.
    if (dropped && tween->motions.empty()) tween->kill();
}

void Tweens::killOf(const void* owner) {
    const auto now = all;
    for (const TweenRef& tween : now)
        drop(tween, [&](const Property& property) { return property.owner == owner; });
}

void Tweens::start(const TweenRef& tween) {
    tween->started = true;
    for (Tween::Motion& motion : tween->motions) {
        // Tweens that still wait out their delay keep their motions; they take the property over
        // when they start themselves.
        for (const TweenRef& other : all)
            if (other != tween && other->started)
                drop(other, [&](const Property& property) {
                    return property.number == motion.property.number;
                });
        // Read at the start and not in `move`, so that a delayed tween sets out from where the
        // number is by then.
        motion.from = motion.property.read();
    }
}

void Tweens::step(const TweenRef& tween) {
    if (!tween->started || tween->paused) return;
    const double into = tween->elapsed - tween->options.delay;
    // True at once for a length of 0, so the division below never has 0 as its divisor.
    const bool done = into >= tween->seconds;
    const double progress = done ? 1 : tween->options.ease(into / tween->seconds);
    for (const Tween::Motion& motion : tween->motions)
        motion.property.write(done ? motion.to
                                   : motion.from + (motion.to - motion.from) * progress);
    // A copy, since the call may kill the tween and so clear the options that hold the function.
    if (const auto call = tween->options.onUpdate) call();
    if (!done || tween->over) return;
    const auto call = tween->options.onComplete;
    // Killed before the completion is called, so `running` is already false there; the copy above
    // outlives the cleared options.
    tween->kill();
    if (call) call();
}

// All that are due begin before any goes on, so that none ends that has just lost its property.
void Tweens::advance(double seconds) {
    const auto now = all; // what begins meanwhile waits for the next frame
    for (const TweenRef& tween : now) {
        if (tween->over || tween->paused) continue;
        tween->elapsed += seconds;
        if (!tween->started && tween->elapsed >= tween->options.delay) start(tween);
    }
    for (const TweenRef& tween : now)
        if (!tween->over) step(tween);
    std::erase_if(all, [](const TweenRef& tween) { return tween->over; });
}
