// The StartUp keeps the splash on the screen until its time is over and all that the game begins
// with is there.
#pragma once

#include "app/ScreenChanges.h"
#include "stage/Stage.h"

class StartUp {
public:
    static constexpr double splashSeconds = 3; // at least

    StartUp(Stage& stage, ScreenChanges& screens)
        : stage(stage)
        , screens(screens) {}

    std::function<void()> onShown; // the splash has come out of the dark
    std::function<void()> onEnd;   // and has gone

    // A missing splash leaves the screen black for as long.
    void show(std::shared_ptr<Package> splash);

    // How many things more have to be there before the splash may go; each reports once.
    void expect(unsigned things) { numInitialThingsToLoad += things; }
    void increaseInitialThingsLoaded();

private:
    void splashOut();
    void splashOutComplete();

    Stage& stage;
    ScreenChanges& screens;
    std::shared_ptr<Package> splash;
    unsigned numInitialThingsToLoad = 0, initialThingsLoaded = 0;
    bool splashTimeCompleted = false;
};
