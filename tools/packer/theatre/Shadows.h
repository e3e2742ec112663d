// In a clip a figure's shadow is a role of its own, so that it stays on the ground when the figure
// leaves it.
#pragma once

#include "tools/packer/theatre/Act.h"

// Nothing for a role whose picture has no part "shadow".
void castShadow(Act& act, Role& figure);

// Whether it makes a move without a shadow, as who climbs, swims or hangs does.
bool isOffTheGround(const Role& figure, int frame, Art& art);

// The figure as a clip shows it.
Timeline withoutShadow(Timeline figure);
