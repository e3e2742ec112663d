#include "player/PauseLayer.h"

#include "screen/PartOf.h"
#include "screen/TouchButton.h"

#include <cmath>

PauseLayer::PauseLayer(const GameShell& shell)
    : shell(shell)
    , picture(shell.symbol("PauseLayer"))
    , buttons(partOf(*picture, "buttons"))
    , music(shell, SoundSwitch::Kind::Music, partOf(*buttons, "b_music"))
    , effects(shell, SoundSwitch::Kind::Effects, partOf(*buttons, "b_sfx"))
    , siriView(makeButtonRow(shell, *buttons, {"b_resume", "b_retry", "b_menu", "b_sfx", "b_music"},
                             1.125, 0.5)) {
    add(picture);
    buttons->x = std::floor(shell.baseWidth / 2);
    const auto leave = [this] {
        if (onMenu) onMenu();
    };
    setUp("b_resume", [this] { resume(); });
    setUp("b_retry", [this] {
        brighten(onRetry, onRetryComplete);
        loseFocus();
    });
    setUp("b_menu", leave);
    setUp("b_music", [this] { music.flip(); });
    setUp("b_sfx", [this] { effects.flip(); });
    siriView->onMenuButtonPress = [leave](const KeyEvent&) { leave(); };
    listeners.push_back(hidden.listen([this] { vanish(); }));
}

PauseLayer::~PauseLayer() {
    if (fading) fading->kill();
}

void PauseLayer::setUp(const char* name, std::function<void()> press) {
    const auto button = partOf(*buttons, name);
    listeners.push_back(touchButton(shell, *button, 1.125, std::move(press)));
}

void PauseLayer::open() {
    music.refresh();
    effects.refresh();
    buttons->visible = true;
    if (shell.darkOverlay) add(shell.darkOverlay, 0);
    fade(1, 0.125);
    if (!shell.tvOS) return;
    shell.siriController.view = siriView;
    siriView->setSelected(buttons->child("b_resume"));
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
