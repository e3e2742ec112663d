// The play-through tries a level in every way that a player can: every order of its slides with
// every choice of options, and then again from each state of the level that a won play leads to.
#pragma once

#include "core/Play.h"
#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Scene.h"

#include <functional>

// Gives the clip that tells how a play ends; a null pointer when the level has none for it.
using Outcome = std::function<const ClipSheet*(const Play&)>;

void playThrough(const Scene& scene, const Outcome& outcome);
