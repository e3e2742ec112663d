/*
 * Runs one action per key, whether it comes from a key of the stage, from the remote or from a
 * click on a picture's child. Keys and the remote meet in press(), which refuses while the
 * screen's children take no pointer. Showing the screen installs the key listener and the view,
 * and hiding it undoes both.
 */
#include "home/ScreenButtons.h"

#include <utility>

ScreenButtons::ScreenButtons(const GameShell& shell, Node& screen)
    : shell(shell)
    , screen(screen) {
    setUpView();
    listeners = {screen.shown.listen([this] { listen(); }), screen.hidden.listen([this] {
                     keyListener = nullptr;
                     this->shell.siriController.view = viewBelow;
                 })};
}

void ScreenButtons::setUpView() {
    siriView->onPress = [this] { press(Key::Select); };
    siriView->onMenuButtonPress = [this] { press(Key::Menu); };
    siriView->onPlayPauseButtonPress = [this] { press(Key::PlayPause); };
    siriView->onSwipe = [this](Swipe swipe) {
        // A swipe that goes askew presses two keys: {-1, 1} is Left and then Down.
        if (swipe.offsetX != 0) press(swipe.offsetX < 0 ? Key::Left : Key::Right);
        if (swipe.offsetY != 0) press(swipe.offsetY < 0 ? Key::Up : Key::Down);
    };
}

void ScreenButtons::listen() {
    keyListener = shell.stage.keyPressed.listen([this](KeyEvent& event) {
        if (!event.handled) event.handled = press(event.key);
    });
    siriView->menuButtonExits = !keys.contains(Key::Menu);
    // The view that had the remote is remembered weakly, so it can get the remote back without
    // being kept alive from here.
    viewBelow = std::exchange(shell.siriController.view, siriView);
}

bool ScreenButtons::press(Key key) const {
    const auto found = keys.find(key);
    if (!screen.childrenTakePointer || found == keys.end()) return false;
    found->second();
    return true;
}

void ScreenButtons::add(const Node& picture, const char* name, Key key,
                        std::function<void()> press) {
    // A second action for the same key replaces the first one here, while a button added earlier
    // keeps the action it was given.
    keys[key] = press;
    const auto button = picture.child<Clip>(name);
    if (!button) return;
    if (shell.initScaleUpButton) shell.initScaleUpButton(*button, 1.1);
    listeners.push_back(button->clicked.listen([press](const PointerEvent&) { press(); }));
}
