#include "input/SiriController.h"

void SiriController::init(Stage& stage) {
    listeners = {stage.keyPressed.listen([this](KeyEvent& event) { handle(event, true); }),
                 stage.keyReleased.listen([this](KeyEvent& event) { handle(event, false); })};
}

void SiriController::handle(KeyEvent& event, bool pressed) const {
    const auto current = view.lock();
    const bool isMenu = event.key == Key::Menu || event.key == Key::Back;
    if (!(isMenu && current && current->menuButtonExits)) event.handled = true;
    if (!current) return;

    const auto tell = [](const std::function<void()> told) {
        if (told) told();
    };
    const auto swipe = [&](int offsetX, int offsetY) {
        if (pressed) current->swipe({offsetX, offsetY});
    };
    switch (event.key) {
    case Key::Select:
        tell(pressed ? current->onPress : current->onRelease);
        if (!pressed) tell(current->onClick);
        break;
    case Key::Left:
        return swipe(-1, 0);
    case Key::Right:
        return swipe(1, 0);
    case Key::Up:
        return swipe(0, -1);
    case Key::Down:
        return swipe(0, 1);
    case Key::Menu:
    case Key::Back:
        return tell(pressed ? current->onMenuButtonPress : current->onMenuButtonRelease);
    case Key::PlayPause:
        return tell(pressed ? current->onPlayPauseButtonPress : current->onPlayPauseButtonRelease);
    case Key::Other:
        break;
    }
}
