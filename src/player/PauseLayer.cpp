#include "player/PauseLayer.h"

#include "audio/AudioController.h"

#include <cmath>

PauseLayer::PauseLayer(const GameShell& shell)
    : shell(shell) {
    const auto picture = shell.symbol("PauseLayer");
    add(picture);
    buttons = picture->child<Clip>("buttons");
    if (!buttons) buttons = std::make_shared<Clip>();
    buttons->x = std::floor(shell.baseWidth / 2);

    setUp("b_resume", [this] { resume(); });
    setUp("b_retry", [this] { brighten(onRetry, onRetryComplete); });
    setUp("b_menu", [this] {
        if (onMenu) onMenu();
    });
    setUp("b_music", [this] { flip("b_music", &AudioController::setMusicOn); });
    setUp("b_sfx", [this] { flip("b_sfx", &AudioController::setSfxOn); });
    listeners.push_back(shown.listen([this] { appear(); }));
    listeners.push_back(hidden.listen([this] { vanish(); }));
}

PauseLayer::~PauseLayer() {
    if (fading) fading->kill();
}

void PauseLayer::setUp(const char* name, std::function<void()> press) {
    const auto button = buttons->child<Clip>(name);
    if (!button) return;
    button->gotoAndStop(1);
    if (const NodeRef selected = button->child("mc_selected")) selected->visible = false;
    if (shell.initScaleUpButton) shell.initScaleUpButton(*button);
    listeners.push_back(
        button->clicked.listen([press = std::move(press)](const PointerEvent&) { press(); }));
}

void PauseLayer::appear() {
    show("b_music", shell.audioController.musicOn());
    show("b_sfx", shell.audioController.sfxOn());
    buttons->visible = true;
    if (shell.darkOverlay) add(shell.darkOverlay, 0);
    fade(1, 0.125);
}

void PauseLayer::vanish() {
    fading->kill();
    if (!shell.darkOverlay || !holds(*shell.darkOverlay)) return;
    shell.darkOverlay->alpha = 0;
    remove(*shell.darkOverlay);
}

void PauseLayer::resume() {
    brighten(onResume, onResumeComplete);
}

void PauseLayer::brighten(const std::function<void()>& pressed,
                          const std::function<void()>& complete) {
    buttons->visible = false;
    if (pressed) pressed();
    fade(0, 0.25, complete);
}

void PauseLayer::fade(double alpha, double seconds, std::function<void()> then) {
    if (fading) fading->kill();
    std::vector<TweenTarget> overlay;
    if (shell.darkOverlay) overlay.push_back({property(shell.darkOverlay, &Node::alpha), alpha});
    fading = shell.stage.tweens.move(std::move(overlay), seconds,
                                     {.ease = linear, .onComplete = std::move(then)});
}

void PauseLayer::show(const char* name, bool on) {
    if (const auto button = buttons->child<Clip>(name)) button->gotoAndStop(on ? 1 : 2);
}

void PauseLayer::flip(const char* name, Switch turn) {
    const bool on = buttons->child<Clip>(name)->currentFrame() > 1;
    (shell.audioController.*turn)(on);
    show(name, on);
    shell.audioController.playSFXSound(on ? "audioOn" : "audioOff");
}
