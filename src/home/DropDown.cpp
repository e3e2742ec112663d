/*
 * Drives a clip that opens and closes a group of buttons. A press plays the clip from "on" or
 * "off", and `rest` watches the frames go by to stop it at the end of that way.
 */
#include "home/DropDown.h"

#include "audio/AudioController.h"
#include "screen/PartOf.h"

namespace {

constexpr int openFrame = 16, closedAgainFrame = 26;

} // namespace

DropDown::DropDown(const GameShell& shell, std::shared_ptr<Clip> clip, std::string sound)
    : clip(std::move(clip))
    , shell(shell)
    , sound(std::move(sound))
    , button(partOf(*this->clip, "b")) {
    close();
    // The listeners keep `this`, so a DropDown has to stay where it was built.
    listeners = {this->clip->frameLeft.listen([this] { rest(); }),
                 button->clicked.listen([this](const PointerEvent&) { toggle(); })};
}

void DropDown::toggle() {
    const Label* way = clip->label(closed ? "on" : "off");
    if (!way) return;
    // Presses are shut out until the clip rests, where `stateOpen` or `stateClosed` lets them in
    // again.
    button->openToPointer(false);
    clip->gotoAndPlay(way->frame);
    // `closed` still tells the state before the press; it changes when the movement ends.
    shell.audioController.playSFXSound(sound + (closed ? "Open" : "Close"));
}

void DropDown::rest() {
    if (!clip->playing()) return;
    // The way back ends by returning to frame 1, the same rest that `close` jumps to.
    if (clip->currentFrame() == closedAgainFrame) return close();
    if (clip->currentFrame() != openFrame) return;
    clip->stop();
    stateOpen();
}

void DropDown::close() {
    clip->gotoAndStop(1);
    stateClosed();
}

void DropDown::stateOpen() {
    button->openToPointer(true);
    closed = false;
}

void DropDown::stateClosed() {
    button->openToPointer(true);
    closed = true;
}
