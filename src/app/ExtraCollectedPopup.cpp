/*
 * Moves a popup between a place below the picture and its lower edge. Showing, waiting and hiding
 * follow one another through callbacks, and `motion` holds whichever of them is under way.
 */
#include "app/ExtraCollectedPopup.h"

#include "audio/AudioController.h"
#include "game/Game.h"

ExtraCollectedPopup::ExtraCollectedPopup(const GameShell& shell, const Layout& layout)
    : shell(shell)
    , layout(layout)
    , popup(shell.symbol("PictureUnlocked"))
    , outOfView(Layout::baseHeight + popup->height() + 10) {
    popup->openToPointer(false);
    if (const auto text = popup->child<Clip>("txt"))
        text->gotoAndStop(Game::getLanguageLabel(*text));
    popup->x = Layout::baseWidth / 2;
    popup->y = outOfView;
    layout.extraCollectedPopupContainer->add(popup);
}

void ExtraCollectedPopup::showExtraCollectedPopup() {
    layout.picture->add(layout.extraCollectedPopupContainer);
    // The popup waits 0.5 seconds, rises for 1, stays for 1.5 and sinks for 0.5, so it is gone
    // after 3.5 seconds.
    move(Layout::baseHeight, 1, 0.5,
         [this] { motion = shell.stage.tweens.after(1.5, [this] { hideExtraCollectedPopup(); }); });
    shell.audioController.playSFXSound("extraCollected");
}

void ExtraCollectedPopup::hideExtraCollectedPopup() {
    move(outOfView, 0.5, 0,
         [this] { layout.picture->remove(*layout.extraCollectedPopupContainer); });
}

void ExtraCollectedPopup::move(double y, double seconds, double delay, std::function<void()> then) {
    // Stops a movement or the pause before hiding. Without this, a second extra found during the
    // pause would have its popup hidden by the first one's timer.
    if (motion) motion->kill();
    motion =
        shell.stage.tweens.move(property(popup, &Node::y), y, seconds,
                                {.ease = cubicOut, .delay = delay, .onComplete = std::move(then)});
}
