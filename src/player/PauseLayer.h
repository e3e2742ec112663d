// The PauseLayer lies over a paused level: it darkens the picture and holds five buttons, to resume
// the level, to begin it again, to leave it, and to switch the music and the sound effects.
#pragma once

#include "player/GameShell.h"

class AudioController;

class PauseLayer : public Node {
public:
    explicit PauseLayer(const GameShell& shell);
    ~PauseLayer() override;

    // Each button's press. After the first two the picture grows bright again, and when it is, the
    // completion is called.
    std::function<void()> onResume, onResumeComplete;
    std::function<void()> onRetry, onRetryComplete;
    std::function<void()> onMenu;

    void resume(); // as a press of its button does

private:
    using Switch = void (AudioController::*)(bool on);

    void appear();
    void vanish();
    void brighten(const std::function<void()>& pressed, const std::function<void()>& complete);
    void fade(double alpha, double seconds, std::function<void()> then = {});

    void setUp(const char* name, std::function<void()> press);
    void show(const char* name, bool on);
    void flip(const char* name, Switch turn);

    const GameShell& shell;
    std::shared_ptr<Clip> buttons;
    TweenRef fading;
    std::vector<Listener> listeners;
};
