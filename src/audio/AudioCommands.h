// The sound commands of cues, by the names that they have in Audio.
#pragma once

#include "stage/ClassSpace.h"

void addAudioCommands(ClassSpace& classes);
