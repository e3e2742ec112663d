// Recordings made for a test.
#pragma once

#include "device/Sound.h"

#include <vector>

// Sounds nearly as the frames say.
std::shared_ptr<const Sound> recording(const std::vector<SoundFrame>& frames);

std::shared_ptr<const Sound> minuteOfSilence();
