// What the player can see of the stage: all of it but two corners, where the buttons lie while a
// clip plays.
#pragma once

#include "tools/packer/theatre/Act.h"

#include <set>

inline constexpr Rect wholeStage{0, 0, stageWidth, stageHeight};

// How many square units two rectangles have in common.
double overlap(const Rect& one, const Rect& other);

// The shortest way for a rectangle to be on the stage and clear of the buttons.
Point wayIntoSight(const Rect& box);

// What of a finished act is hidden for half a second or more, such as "the hero under a button".
std::set<std::string> outOfSight(const Act& act);
