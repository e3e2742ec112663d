// Darkens a screen for something that is shown over it, with the overlay that the application lends
// to one at a time.
#pragma once

#include "screen/GameShell.h"

void darken(const GameShell& shell, Node& screen);

// Until it has gone, the overlay keeps presses from the screen, unless it is closed to the pointer.
void brighten(const GameShell& shell, bool now = false);
