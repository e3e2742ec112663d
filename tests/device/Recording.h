// Recordings made up for the tests.
#pragma once

#include "device/Sound.h"

#include <memory>
#include <vector>

// The frames as an Ogg Vorbis file; with one channel, the left one.
Bytes encode(const std::vector<SoundFrame>& frames, int channels = 2,
             int rate = soundFramesPerSecond);

// A tone that never repeats itself, so that every place in it can be told from the others.
std::vector<SoundFrame> wanderingTone(double seconds);
