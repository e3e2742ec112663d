// The verbs by which a figure comes and goes through a portal, which opens and closes by itself.
#pragma once

#include "tools/packer/theatre/Verbs.h"

void enter(const Task& task);
void leave(const Task& task);

bool isPortal(const Role& role);

// Whether two portals stand in each other in some frame of a finished act.
bool portalsMeet(const Act& act);
