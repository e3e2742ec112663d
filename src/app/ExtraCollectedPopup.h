// The ExtraCollectedPopup comes up from below when the player has found an extra, tells him that a
// picture waits in the gallery, and sinks again.
#pragma once

#include "app/Layout.h"
#include "audio/AudioController.h"

class ExtraCollectedPopup {
public:
    ExtraCollectedPopup(Stage& stage, AudioController& audio, const Layout& layout);

    void show();

private:
    void hide();
    void move(double y, double seconds, double delay, std::function<void()> then);

    Stage& stage;
    AudioController& audio;
    const Layout& layout;
    const std::shared_ptr<Clip> popup;
    const double outOfView;
    TweenRef motion;
};
