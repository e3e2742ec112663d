// The verbs by which a figure comes and goes through a portal, which opens and closes by itself.
#pragma once

#include "tools/packer/theatre/Verbs.h"

void enter(const Task& task);
void leave(const Task& task);
