#include "player/PauseLayer.h"

#include "audio/AudioController.h"
#include "input/FocusLook.h"

#include <cmath>

namespace {

constexpr double focusedScale = 1.125;
constexpr double focusSeconds = 0.5;

} // namespace

PauseLayer::PauseLayer(const GameShell& shell)
    : shell(shell) {
    const auto picture = shell.symbol("PauseLayer");
    add(picture);
    buttons = picture->child<Clip>("buttons");
    if (!buttons) buttons = std::make_shared<Clip>();
    buttons->x = std::floor(shell.baseWidth / 2);

    setUp("b_resume", [this] { resume(); });
    setUp("b_retry", [this] {
        brighten(onRetry, onRetryComplete);
        loseFocus();
    });
    setUp("b_menu", [this] {
        if (onMenu) onMenu();
    });
    setUp("b_music", [this] { flip("b_music", &AudioController::setMusicOn); });
    setUp("b_sfx", [this] { flip("b_sfx", &AudioController::setSfxOn); });
    setUpView();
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

void PauseLayer::setUpView() {
    SiriView::File row;
    for (const char* name : {"b_resume", "b_retry", "b_menu", "b_sfx", "b_music"})
        if (const NodeRef button = buttons->child(name)) row.push_back(button);
    siriView->setSelectables({row});
    siriView->onPress = [this] {
        if (const NodeRef button = siriView->selected()) button->clicked({});
    };
    siriView->onMenuButtonPress = [this] {
        if (onMenu) onMenu();
    };
    siriView->onSelectionChanged = [this](const NodeRef& selected, const NodeRef& unselected) {
        Tweens& tweens = shell.stage.tweens;
        if (selected) showFocus(selected, true, focusedScale, focusSeconds, tweens);
        if (unselected) showFocus(unselected, false, 1, focusSeconds, tweens);
    };
}

void PauseLayer::open() {
    show("b_music", shell.audioController.musicOn());
    show("b_sfx", shell.audioController.sfxOn());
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

void PauseLayer::show(const char* name, bool on) {
    if (const auto button = buttons->child<Clip>(name)) button->gotoAndStop(on ? 1 : 2);
}

void PauseLayer::flip(const char* name, Switch turn) {
    const bool on = buttons->child<Clip>(name)->currentFrame() > 1;
    (shell.audioController.*turn)(on);
    show(name, on);
    shell.audioController.playSFXSound(on ? "audioOn" : "audioOff");
}
