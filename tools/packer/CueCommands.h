// The commands of a clip's frames: how a level's text writes them, and how they look as calls.
#pragma once

#include "data/DataNode.h"
#include "stage/Timeline.h"

#include <string>
#include <vector>

// Reads what stands behind the first word of a line: commands with their arguments, separated by
// commas. A word that is no command is the name of an effect, which is played.
std::vector<Command> readCommands(const DataNode& line);

std::string print(const Command& command); // such as playFX("birds", 0.75)

// All on one line, such as 7 playFX("birds") | 90 stop(); goOn()
std::string print(const std::vector<Cue>& cues);
