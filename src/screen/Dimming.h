// Darkens a screen for something that is shown over it, with the overlay that the application lends
// to one at a time.
#pragma once

#include "screen/GameShell.h"

void darken(const GameShell& shell, Node& screen);
void brighten(const GameShell& shell, bool now = false);
