// The reader of a level's `cues` file. levels/README.md tells how the file is written.
#pragma once

#include "data/DataNode.h"
#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Scene.h"

// Every clip of the level, in the order of their keys. Patterns are written out for the
// arrangements that a player can reach.
std::vector<ClipSheet> readCues(const DataNode& file, const Scene& scene);
