// A touch button is pressed with a finger, and something of it is larger while it is held down.
#pragma once

#include "screen/GameShell.h"

// Calls whenever the button is clicked, as long as the listener is kept.
[[nodiscard]] Listener touchButton(const GameShell& shell, Node& button, double scaleUp,
                                   std::function<void()> press);

// The same for the holder's child of that name; without one there is nothing to press. As the
// button itself may be moving, only its picture grows, the first thing that it holds.
[[nodiscard]] Listener touchButton(const GameShell& shell, const Node& holder,
                                   std::string_view name, double scaleUp,
                                   std::function<void()> press);
