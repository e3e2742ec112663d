/*
 * Hides the exchange of two screens behind one overlay whose alpha is moved by a single fade at a
 * time. A change runs through begin, leave and put, with put called once the old screen is gone.
 */
#include "app/ScreenChanges.h"

#include <utility>

ScreenChanges::ScreenChanges(Tweens& tweens, NodeRef container, NodeRef blackOverlay)
    : blackOverlay(std::move(blackOverlay))
    , tweens(tweens)
    , container(std::move(container)) {
    this->blackOverlay->alpha = 0;
    this->blackOverlay->openToPointer(false);
}

bool ScreenChanges::begin() {
    return !std::exchange(changing, true);
}

void ScreenChanges::leave(double seconds, std::function<void()> then) {
    fade(1, seconds, 0, [this, then = std::move(then)] {
        if (screen) container->remove(*screen);
        then();
    });
}

void ScreenChanges::put(NodeRef next, double delay) {
    screen = std::move(next);
    container->add(screen);
    fade(0, 1, delay, [this] { container->remove(*blackOverlay); });
    // The next change may begin while the picture is still growing bright. Its fade then replaces
    // this one, whose end would otherwise take the overlay away in the middle of the darkening.
    changing = false;
}

// A fade that is still to come, or under way, must not end this one.
void ScreenChanges::fade(double alpha, double seconds, double delay, std::function<void()> then) {
    if (fading) fading->kill();
    container->add(blackOverlay);
    fading = tweens.move(property(blackOverlay, &Node::alpha), alpha, seconds,
                         {.ease = linear, .delay = delay, .onComplete = std::move(then)});
}
