/*
 * Shows the splash and counts what has been loaded. Two things must come together before the
 * splash goes: the timer has run out and the count is full. Whichever comes last calls splashOut.
 */
#include "app/StartUp.h"

#include "device/Log.h"

void StartUp::show(std::shared_ptr<Package> package) {
    splash = std::move(package);
    NodeRef picture = stage.classes.make("SplashScreen");
    if (!picture) picture = std::make_shared<Node>();
    // The splash comes out of the dark by its own brightness, as put doesn't darken the overlay
    // first.
    picture->brightness = 0;
    screens.put(picture);
    stage.tweens.move(property(picture, &Node::brightness), 1, 1,
                      {.ease = linear, .onComplete = [this] { onShown(); }});
    stage.tweens.after(splashSeconds, [this] {
        splashTimeCompleted = true;
        splashOut();
    });
}

void StartUp::increaseInitialThingsLoaded() {
    // Reports beyond the expected number are dropped, so they can't start the way out a second
    // time.
    if (initialThingsLoaded == numInitialThingsToLoad) return;
    ++initialThingsLoaded;
    debugLog("Initial things loaded: " + std::to_string(initialThingsLoaded) + " of " +
             std::to_string(numInitialThingsToLoad));
    if (splashTimeCompleted) splashOut();
}

void StartUp::splashOut() {
    if (initialThingsLoaded < numInitialThingsToLoad) return;
    screens.begin();
    screens.leave(0.5, [this] { splashOutComplete(); });
}

void StartUp::splashOutComplete() {
    // The package is held until here, when leave has already taken its picture from the container.
    splash = nullptr;
    onEnd();
}
