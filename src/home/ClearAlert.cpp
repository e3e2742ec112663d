#include "home/ClearAlert.h"

#include "audio/AudioController.h"

ClearAlert::ClearAlert(const GameShell& shell, Node& screen)
    : shell(shell)
    , screen(screen)
    , buttons(shell, *this) {
    const auto picture = shell.symbol("HomeClearAlert");
    add(picture);
    x = shell.baseWidth / 2;
    y = shell.baseHeight / 2;
    buttons.add(*picture, "b_accept", Key::Select, [this] { accept(); });
    buttons.add(*picture, "b_cancel", Key::Back, [this] { cancel(); });
    buttons.add(Key::Menu, [this] { cancel(); });
}

void ClearAlert::open() {
    screen.openToPointer(false);
    openToPointer(true);
    screen.add(shell.darkOverlay);
    screen.parent()->add(shared_from_this());
    shell.stage.tweens.move(property(shell.darkOverlay, &Node::alpha), 1, 0.25, {.ease = linear});
    shell.audioController.playSFXSound("homeClear");
}

void ClearAlert::accept() {
    openToPointer(false);
    if (onAccept) onAccept();
    shell.audioController.playSFXSound("homeClearConfirm");
}

void ClearAlert::cancel() {
    close();
    shell.audioController.playSFXSound("homeClearCancel");
}

void ClearAlert::close(bool now) {
    leave();
    screen.openToPointer(true);
    shell.stage.tweens.move(
        property(shell.darkOverlay, &Node::alpha), 0, now ? 0 : 0.25,
        {.ease = linear, .onComplete = [this] { screen.remove(*shell.darkOverlay); }});
}
