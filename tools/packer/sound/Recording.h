// A Recording is what the microphones heard.
#pragma once

#include "device/Sound.h"

#include <vector>

using Recording = std::vector<SoundFrame>;

// Cuts the silence around a sound, so that it is heard at once, and lets its end fade.
void trim(Recording& recording);

// How loud people find it, in decibels below full scale: an effect by its loudest moment, music as
// a whole.
double loudnessOf(const Recording& recording, bool isMusic);

// Makes all effects equally loud, and all music, and then leaves the sound its share of that.
void level(Recording& recording, bool isMusic, double share);
