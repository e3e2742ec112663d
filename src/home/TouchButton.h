// A touch button is pressed with a finger. While it is held down its picture, the first thing that
// it holds, is larger; the button itself may be moving.
#pragma once

#include "player/GameShell.h"

// The holder's child of that name, as long as the listener is kept; without one there is nothing to
// press.
[[nodiscard]] Listener touchButton(const GameShell& shell, const Node& holder,
                                   std::string_view name, double scaleUp,
                                   std::function<void()> press);
