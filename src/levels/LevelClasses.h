// The few clips of the levels that do more than their text can say. Each is found by the name of
// its class, as any other clip is, or attached to a clip by a command of its cue.
#pragma once

#include "stage/ClassSpace.h"

// `classes` must outlive the clips.
void addLevelClasses(ClassSpace& classes);
