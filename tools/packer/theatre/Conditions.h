// Whether things stand on the stage as the conditions of a direction ask.
#pragma once

#include "tools/packer/theatre/Act.h"

// `frame` is the one in which the direction is due.
bool conditionsHold(Act& act, const Direction& direction, int frame);
