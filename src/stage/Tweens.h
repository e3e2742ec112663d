// Tweens move numbers of things over time: a position, an opacity, a volume. They also call
// something after a while.
//
// A new tween takes over the properties that a running one moves; one that is left with none ends
// without its completion.
#pragma once

#include <functional>
#include <memory>
#include <vector>

// A number that can be moved. The thing that it belongs to must be kept alive by the functions, or
// kill its tweens before it goes.
struct Property {
    const void* owner = nullptr;  // the thing
    const void* number = nullptr; // tells its numbers apart
    std::function<double()> read;
    std::function<void(double)> write;
};

// A field of a shared thing, such as property(node, &Node::alpha).
template <class Thing, class Base>
Property property(const std::shared_ptr<Thing>& thing, double Base::*field) {
    return {thing.get(), &(thing.get()->*field), [thing, field] { return thing.get()->*field; },
            [thing, field](double value) { thing.get()->*field = value; }};
}

// A number that outlives its tweens.
Property property(double& number);

// Curves from 0 to 1.
using Ease = double (*)(double);
double linear(double t);
double quadraticOut(double t); // the usual one
double cubicOut(double t);
double exponentialOut(double t);

struct TweenOptions {
    Ease ease = quadraticOut;
    double delay = 0;
    std::function<void()> onUpdate, onComplete;
};

class Tween {
public:
    void kill(); // without its completion
    void pause() { paused = true; }
    void resume() { paused = false; }
    bool running() const { return !over; }

private:
    friend class Tweens;

    struct Motion {
        Property property;
        double from = 0, to = 0;
    };

    std::vector<Motion> motions;
    double seconds = 0, elapsed = 0;
    TweenOptions options;
    bool started = false, paused = false, over = false;
};

using TweenRef = std::shared_ptr<Tween>;

struct TweenTarget {
    Property property;
    double to;
};

class Tweens {
public:
    // Starts with the next frame.
    TweenRef move(std::vector<TweenTarget> targets, double seconds, TweenOptions options = {});
    TweenRef move(Property property, double to, double seconds, TweenOptions options = {});

    // Calls after so many seconds.
    TweenRef after(double seconds, std::function<void()> call);

    // Kills every tween that moves something of the owner.
    void killOf(const void* owner);

    // Lets time pass for all of them.
    void advance(double seconds);

    std::size_t count() const { return all.size(); }

private:
    void start(const TweenRef& tween);
    static void step(const TweenRef& tween);
    static void drop(const TweenRef& tween, const std::function<bool(const Property&)>& which);

    std::vector<TweenRef> all;
};
