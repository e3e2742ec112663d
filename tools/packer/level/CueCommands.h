// The commands of a clip's frames, as a level's `cues` file writes them.
#pragma once

#include "data/DataNode.h"
#include "stage/Timeline.h"

#include <vector>

// Reads what stands behind the first word of a line: commands with their arguments, separated by
// commas. A word that is no command is the name of an effect, which is played.
std::vector<Command> readCommands(const DataNode& line);
