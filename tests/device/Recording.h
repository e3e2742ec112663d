// Recordings made up for the tests.
#pragma once

#include "device/Sound.h"

#include <vector>

// The frames as an Ogg Vorbis file; with one channel, the left one.
Bytes encode(const std::vector<SoundFrame>& frames, int channels = 2,
             int rate = soundFramesPerSecond);

// Sounds nearly as the frames say.
std::shared_ptr<const Sound> recording(const std::vector<SoundFrame>& frames);

std::shared_ptr<const Sound> minuteOfSilence();

// A tone that never repeats itself, so that every place in it can be told from the others.
std::vector<SoundFrame> wanderingTone(double seconds);
