/*
 * Puts the play and rewind buttons in one corner and, except on a TV, a pause button above them,
 * and passes presses on to the handlers that the owner sets. Touch and the remote end in the same
 * three functions. Play and rewind share one place, and their visibility decides both what is seen
 * and what the remote's key does.
 */
#include "player/LevelButtons.h"

#include "screen/TouchButton.h"

namespace {

// How far the buttons are from the right edge, and from the upper or the lower one.
constexpr Point uIButtonMargin{130, 115}, tvOSUIButtonMargin{180, 156};

void showFace(const Clip& button, int frame) {
    if (const auto face = button.child<Clip>("b")) face->gotoAndStop(frame);
}

} // namespace

LevelButtons::LevelButtons(const GameShell& shell)
    : shell(shell) {
    const Point margin = shell.tvOS ? tvOSUIButtonMargin : uIButtonMargin;
    const double x = shell.rightEdge() - margin.x;
    const double y = shell.baseHeight - margin.y;
    if (!shell.tvOS) put("ButtonPause", x, margin.y, onPause);
    uIButtonPlay = put(shell.tvOS ? "ButtonPlayTV" : "ButtonPlay", x, y, onPlay);
    uIButtonRewind = put(shell.tvOS ? "ButtonRewindTV" : "ButtonRewind", x, y, onRewind);
    updatePlayButton(1);
    setArranging(true);
    siriPlayView->onPlayPauseButtonPress = [this](const KeyEvent&) { pressShown(); };
    siriPlayView->onMenuButtonPress = [this](const KeyEvent&) { onPause(); };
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

// With both buttons hidden, as after showRewind(false) during a clip, the key does nothing.
void LevelButtons::pressShown() const {
    if (uIButtonPlay->visible)
        onPlay();
    else if (uIButtonRewind->visible)
        onRewind();
}

// Turns the rewind face back to frame 1 too, so showSkip has to be called after this, not before.
void LevelButtons::setArranging(bool arranging) {
    uIButtonPlay->visible = arranging;
    uIButtonRewind->visible = !arranging;
    showSkip(false);
}

void LevelButtons::updatePlayButton(int playsLeft) {
    showFace(*uIButtonPlay, playsLeft);
}

void LevelButtons::showSkip(bool skip) {
    showFace(*uIButtonRewind, skip ? 2 : 1);
}

Point LevelButtons::playFace() const {
    const NodeRef face = uIButtonPlay->child("b");
    return face ? Point{uIButtonPlay->x + face->x, uIButtonPlay->y + face->y}
                : Point{uIButtonPlay->x, uIButtonPlay->y};
}
