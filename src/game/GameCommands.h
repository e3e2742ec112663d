// The game commands of cues: the wishes of Game by their names, and `showLanguage CHILD`, which
// stops that child of the clip at the frame of the player's language.
#pragma once

#include "stage/ClassSpace.h"

void addGameCommands(ClassSpace& classes);
