// A figure's own face shows what it feels, whatever move it makes meanwhile.
#pragma once

#include "tools/packer/theatre/Act.h"

// In these frames its head shows what suits a mood, such as "crying". Nothing changes for a mood
// that it has no face for, or for a thing.
void feel(Role& figure, std::string_view mood, int from, int to, Art& art);

// The figure with that frame of its head, whatever its moves say.
Timeline withFace(Timeline figure, int face);
