// The key poses of a movement are those that a clip needs to be told: it passes through all others
// by itself on its way from one to the next.
#pragma once

#include "stage/Timeline.h"

#include <functional>

// `all` has a pose for every frame; `alike` tells whether anybody would see a difference.
std::vector<Pose> keyPoses(const std::vector<Pose>& all,
                           const std::function<bool(const Pose&, const Pose&)>& alike);
