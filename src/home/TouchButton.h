// What a player does with his hands on a phone: he presses the buttons of a screen, and the back
// key.
#pragma once

#include "stage/Stage.h"

// Each listens as long as the listener is kept.

// The button is the holder's child of that name; without one there is nothing to press. While it is
// held down its picture, the first thing that it holds, is larger.
[[nodiscard]] Listener touchButton(const Node& holder, std::string_view name, double scaleUp,
                                   std::function<void()> press);

// Keeps the key from everybody else.
[[nodiscard]] Listener backKey(Stage& stage, std::function<void()> press);
