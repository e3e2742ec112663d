/*
 * Finds the named child, has its picture grow through the shell and returns the click listener,
 * which is empty if the button is missing or holds nothing, as front() needs a child.
 */
#include "home/TouchButton.h"

Listener touchButton(const GameShell& shell, const Node& holder, std::string_view name,
                     double scaleUp, std::function<void()> press) {
    const NodeRef button = holder.child(name);
    if (!button || button->children().empty()) return {};
    if (shell.initScaleUpButton) shell.initScaleUpButton(*button->children().front(), scaleUp);
    return button->clicked.listen([press = std::move(press)](const PointerEvent&) { press(); });
}
