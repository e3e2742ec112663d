#include "input/SiriController.h"

namespace {

bool isMenu(Key key) {
    return key == Key::Menu || key == Key::Back;
}

// Only the Menu key is ever left to the system, and only when the view asks for it.
void keepFromSystem(KeyEvent& event, const SiriView* view) {
    if (!(isMenu(event.key) && view && view->menuButtonExits)) event.handled = true;
}

// An arrow points to where the player wants the focus, so it stands for the swipe that leads there.
std::optional<Swipe> swipeOf(Key key, const SiriView& view) {
    const int step = view.invertedNavigation ? -1 : 1;
    if (key == Key::Left) return Swipe{-step, 0};
    if (key == Key::Right) return Swipe{step, 0};
    if (key == Key::Up) return Swipe{0, -step};
    if (key == Key::Down) return Swipe{0, step};
    return {};
}

} // namespace

void SiriController::init(Stage& stage) {
    listeners = {stage.keyPressed.listen([this](KeyEvent& event) { keyDownHandler(event); }),
                 stage.keyReleased.listen([this](KeyEvent& event) { keyUpHandler(event); })};
}

void SiriController::reset() {
    listeners.clear();
    view.reset();
}

void SiriController::keyDownHandler(KeyEvent& event) const {
    const auto current = view.lock();
    keepFromSystem(event, current.get());
    if (!current) return;
    if (event.key == Key::Select)
        current->mouseDownHandler(event);
    else if (event.key == Key::PlayPause)
        current->buttonPlayPauseDownHandler(event);
    else if (isMenu(event.key))
        current->buttonMenuDownHandler(event);
    else if (const auto swipe = swipeOf(event.key, *current))
        current->swipeHandler(*swipe);
}

void SiriController::keyUpHandler(KeyEvent& event) const {
    const auto current = view.lock();
    keepFromSystem(event, current.get());
    if (!current) return;
    if (event.key == Key::Select) {
        current->mouseUpHandler(event);
        current->clickHandler(event);
    } else if (event.key == Key::PlayPause) {
        current->buttonPlayPauseUpHandler(event);
    } else if (isMenu(event.key)) {
        current->buttonMenuUpHandler(event);
    }
}
