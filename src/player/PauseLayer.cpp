/*
 * Fades a dark overlay in beneath a row of buttons and out again, and passes presses to the
 * owner's handlers. Resume and retry share brighten, which calls one handler at once and leaves
 * the other to the end of the fade. Hiding the layer ends the fade and takes the overlay off.
 */
#include "player/PauseLayer.h"

#include "screen/PartOf.h"
#include "screen/TouchButton.h"

#include <cmath>

namespace {

constexpr double scaleUp = 1.125; // of a button that is pressed or has the focus

} // namespace

PauseLayer::PauseLayer(const GameShell& shell)
    : shell(shell)
    , picture(shell.symbol("PauseLayer"))
    , buttons(partOf(*picture, "buttons"))
    , siriPauseView(makeButtonRow(
          shell, *buttons, {"b_resume", "b_retry", "b_menu", "b_sfx", "b_music"}, scaleUp, 0.5)) {
    add(picture);
    const auto leave = [this] {
        if (onMenu) onMenu();
    };
    setUp("b_resume", [this] { resume(); });
    setUp("b_retry", [this] {
        brighten(onRetry, onRetryComplete);
        loseFocus();
    });
    setUp("b_menu", leave);
    setUpSwitch("b_music", onMusic);
    setUpSwitch("b_sfx", onSFX);
    siriPauseView->onMenuButtonPress = [leave](const KeyEvent&) { leave(); };
    listeners.push_back(hidden.listen([this] { vanish(); }));
}

PauseLayer::~PauseLayer() {
    if (fading) fading->kill();
}

void PauseLayer::setUp(const char* name, std::function<void()> press) {
    const auto button = partOf(*buttons, name);
    listeners.push_back(touchButton(shell, *button, scaleUp, std::move(press)));
}

void PauseLayer::setUpSwitch(const char* name, const Switch& press) {
    // Refers to the member itself, so a handler set after construction is found. The name is kept
    // as a bare pointer and has to outlive the listener, as a literal does.
    setUp(name, [this, name, &press] {
        if (press) press(partOf(*buttons, name));
    });
}

void PauseLayer::showSwitch(const char* name, bool on) {
    partOf(*buttons, name)->gotoAndStop(on ? 1 : 2);
}

void PauseLayer::open() {
    buttons->x = std::floor(baseWidth / 2);
    buttons->visible = true;
    if (darkOverlay) add(darkOverlay, 0);
    fade(1, 0.125);
    if (!shell.tvOS) return;
    shell.siriController.view = siriPauseView;
    siriPauseView->setSelected(buttons->child("b_resume"));
}

void PauseLayer::vanish() {
    fading->kill();
    if (!darkOverlay || !holds(*darkOverlay)) return;
    // The next open() then starts its fade from full brightness.
    darkOverlay->alpha = 0;
    remove(*darkOverlay);
}

void PauseLayer::resume() {
    brighten(onResume, onResumeComplete);
}

void PauseLayer::brighten(const std::function<void()>& pressed,
                          const std::function<void()>& complete) {
    // Hidden first, so that closing() is already true when the handler runs.
    buttons->visible = false;
    if (pressed) pressed();
    fade(0, 0.25, complete);
}

void PauseLayer::fade(double alpha, double seconds, std::function<void()> then) {
    // Only one fade may work on the overlay; an earlier one would pull against it.
    if (fading) fading->kill();
    std::vector<TweenTarget> overlay;
    if (darkOverlay) overlay.push_back({property(darkOverlay, &Node::alpha), alpha});
    // Started even without an overlay, since the completion hangs on it.
    fading = shell.stage.tweens.move(std::move(overlay), seconds,
                                     {.ease = linear, .onComplete = std::move(then)});
}
