// A bubble goes to that side of its speaker's head where it covers least: not the speaker, not what
// acts while it is there, and never a button or the edge of the stage.
#pragma once

#include "tools/packer/theatre/Act.h"

inline constexpr const char* balloonSymbol = "round-balloon";
inline constexpr const char* tailSymbol = "balloon-tail";

// Adds the roles that show the speeches of an act, and gives the speakers faces to match. Everybody
// else has their last place by now.
void placeBubbles(Act& act);
