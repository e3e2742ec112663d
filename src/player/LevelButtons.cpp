#include "player/LevelButtons.h"

#include "screen/TouchButton.h"

namespace {

// How far the buttons are from the right edge, and from the upper or the lower one.
constexpr Point touchMargin{130, 115}, remoteMargin{180, 156};

void showFace(const Clip& button, int frame) {
    if (const auto face = button.child<Clip>("b")) face->gotoAndStop(frame);
}

} // namespace

LevelButtons::LevelButtons(const GameShell& shell)
    : shell(shell) {
    const Point margin = shell.tvOS ? remoteMargin : touchMargin;
    const double x = shell.rightEdge() - margin.x;
    const double y = shell.baseHeight - margin.y;
    if (!shell.tvOS) put("ButtonPause", x, margin.y, onPause);
    play = put(shell.tvOS ? "ButtonPlayTV" : "ButtonPlay", x, y, onPlay);
    rewind = put(shell.tvOS ? "ButtonRewindTV" : "ButtonRewind", x, y, onRewind);
    showPlaysLeft(1);
    setArranging(true);
    siriView->onPlayPauseButtonPress = [this](const KeyEvent&) { pressShown(); };
    siriView->onMenuButtonPress = [this](const KeyEvent&) { onPause(); };
}

std::shared_ptr<Clip> LevelButtons::put(const char* symbol, double x, double y,
                                        std::function<void()>& press) {
    const auto button = shell.symbol(symbol);
    button->name = symbol;
    button->x = x;
    button->y = y;
    if (shell.tvOS)
        button->openToPointer(false);
    else
        listeners.push_back(touchButton(shell, *button, 1.125, [&press] {
            if (press) press();
        }));
    add(button);
    return button;
}

void LevelButtons::pressShown() const {
    if (play->visible)
        onPlay();
    else if (rewind->visible)
        onRewind();
}

void LevelButtons::setArranging(bool arranging) {
    play->visible = arranging;
    rewind->visible = !arranging;
    showSkip(false);
}

void LevelButtons::showPlaysLeft(int plays) {
    showFace(*play, plays);
}

void LevelButtons::showSkip(bool skip) {
    showFace(*rewind, skip ? 2 : 1);
}

Point LevelButtons::playFace() const {
    const NodeRef face = play->child("b");
    return face ? Point{play->x + face->x, play->y + face->y} : Point{play->x, play->y};
}
