#include "home/ScreenButtons.h"

ScreenButtons::ScreenButtons(const GameShell& shell, Node& screen)
    : shell(shell)
    , screen(screen) {
    listeners = {screen.shown.listen([this] { listen(); }),
                 screen.hidden.listen([this] { keyListener = nullptr; })};
}

void ScreenButtons::listen() {
    keyListener = shell.stage.keyPressed.listen([this](KeyEvent& event) {
        const auto found = keys.find(event.key);
        if (event.handled || !screen.childrenTakePointer || found == keys.end()) return;
        event.handled = true;
        found->second();
    });
}

void ScreenButtons::add(const Node& picture, const char* name, Key key,
                        std::function<void()> press) {
    keys[key] = press;
    const auto button = picture.child<Clip>(name);
    if (!button) return;
    if (shell.initScaleUpButton) shell.initScaleUpButton(*button);
    listeners.push_back(button->clicked.listen([press](const PointerEvent&) { press(); }));
}
