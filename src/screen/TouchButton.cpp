/*
 * Both forms of touchButton end in wire, which sets up the growing picture, if the shell offers
 * that, and listens for clicks on the button. They differ only in whether the picture is the
 * button itself or its first child.
 */
#include "screen/TouchButton.h"

namespace {

Listener wire(const GameShell& shell, Node& button, Node& picture, double scaleUp,
              std::function<void()> press) {
    if (shell.initScaleUpButton) shell.initScaleUpButton(picture, scaleUp);
    return button.clicked.listen([press = std::move(press)](const PointerEvent&) { press(); });
}

} // namespace

Listener touchButton(const GameShell& shell, Node& button, double scaleUp,
                     std::function<void()> press) {
    return wire(shell, button, button, scaleUp, std::move(press));
}

Listener touchButton(const GameShell& shell, const Node& holder, std::string_view name,
                     double scaleUp, std::function<void()> press) {
    const NodeRef button = holder.child(name);
    // A button without children has no picture to grow, so it gets an empty listener just as a
    // missing one does.
    if (!button || button->children().empty()) return {};
    return wire(shell, *button, *button->children().front(), scaleUp, std::move(press));
}
