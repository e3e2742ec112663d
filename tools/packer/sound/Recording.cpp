/*
 * Finishes a raw recording: cuts away the quiet around it, measures how loud it seems, and brings
 * it to a common loudness. Trimming judges by the recording's own peak, so it works before
 * levelling. Levelling combines the measured loudness with the peak to find one gain for the whole
 * sound, and then bends down the samples that this would drive too high.
 */
#include "tools/packer/sound/Recording.h"

#include <algorithm>
#include <cmath>
#include <ebur128.h>
#include <memory>

namespace {

constexpr double ceiling = 0.7; // leaves room for what the encoding adds

// 20 decibels are a factor of 10, so -20 gives 0.1.
double amplitude(double decibels) {
    return std::pow(10, decibels / 20);
}

float heightOf(SoundFrame frame) {
    return std::max(std::abs(frame.left), std::abs(frame.right));
}

float peakOf(const Recording& recording) {
    float peak = 0;
    for (const SoundFrame frame : recording) peak = std::max(peak, heightOf(frame));
    return peak;
}

// Leaves quiet samples alone and rounds off those that would go beyond the ceiling.
float rounded(float sample) {
    constexpr float knee = 0.5F, room = float(ceiling) - knee;
    const float height = std::abs(sample);
    if (height <= knee) return sample;
    // The curve leaves the knee with the same slope and nears the ceiling without passing it: 0.9
    // becomes 0.5 + 0.2 * tanh(2), about 0.69.
    return std::copysign(knee + room * std::tanh((height - knee) / room), sample);
}

} // namespace

void trim(Recording& recording) {
    constexpr std::size_t lead = soundFramesPerSecond / 1000, fade = soundFramesPerSecond / 12;
    const float peak = peakOf(recording);
    // Limits are relative to the peak. The end is cut at a lower one than the beginning, so a
    // sound starts promptly but may die away: with a peak of 0.5 they are about 0.003 and 0.013.
    const auto sounds = [&](double decibels) {
        return [limit = peak * float(amplitude(decibels))](SoundFrame f) {
            return heightOf(f) > limit;
        };
    };
    // Searched from the back; base() is the place just after the last frame that is loud enough.
    // In a silent recording no frame exceeds 0, so everything goes.
    const auto last = std::find_if(recording.rbegin(), recording.rend(), sounds(-44)).base();
    recording.erase(last, recording.end());
    const auto first = std::ranges::find_if(recording, sounds(-32));
    // Keeps a millisecond before the first loud frame, or as much as there is.
    const auto before = std::min<std::ptrdiff_t>(first - recording.begin(), lead);
    recording.erase(recording.begin(), first - before);

    // No more than a quarter of a short sound fades, and an empty one gives 0, so nothing is
    // touched.
    const std::size_t length = std::min(fade, recording.size() / 4);
    for (std::size_t i = 0; i < length; ++i) {
        const float left = float(i) / float(length);
        // Goes backwards from the last frame, which becomes 0.
        SoundFrame& frame = recording[recording.size() - 1 - i];
        frame.left *= left;
        frame.right *= left;
    }
}

double loudnessOf(const Recording& recording, bool isMusic) {
    constexpr std::size_t hop = soundFramesPerSecond / 20;
    const std::unique_ptr<ebur128_state, void (*)(ebur128_state*)> meter(
        ebur128_init(2, soundFramesPerSecond, EBUR128_MODE_I | EBUR128_MODE_M),
        [](ebur128_state* state) { ebur128_destroy(&state); });
    if (!meter) throw std::bad_alloc();

    // A floor for silence: readings below it, down to minus infinity, change nothing.
    double loudness = -70;
    // The momentary loudness looks back over 400 milliseconds, so steps of 50 let the windows
    // overlap and catch the loudest one closely.
    for (std::size_t at = 0; at < recording.size(); at += hop) {
        const std::size_t count = std::min(hop, recording.size() - at);
        ebur128_add_frames_float(meter.get(), &recording[at].left, count);
        double moment = 0;
        ebur128_loudness_momentary(meter.get(), &moment);
        loudness = std::max(loudness, moment);
    }
    // Replaces the loudest moment by the measure of the whole.
    if (isMusic) ebur128_loudness_global(meter.get(), &loudness);
    return loudness;
}

void level(Recording& recording, bool isMusic, double share) {
    constexpr double effectLoudness = -15, musicLoudness = -19;
    constexpr double mostRounding = 1.7; // how far a peak may go beyond the ceiling
    const double peak = peakOf(recording);
    // Silence can't be made louder, and the gain below divides by the peak.
    if (peak == 0) return;
    const double wanted = isMusic ? musicLoudness : effectLoudness;
    // The smaller gain wins. An effect at -25 wants 10 decibels, a factor of 3.16, but with a peak
    // of 0.5 it gets at most 1.7 * 0.7 / 0.5 = 2.38. The share is applied to that result, so it
    // also holds for sounds that were limited.
    const double gain = share * std::min(amplitude(wanted - loudnessOf(recording, isMusic)),
                                         mostRounding * ceiling / peak);
    for (SoundFrame& frame : recording) {
        frame.left = rounded(frame.left * float(gain));
        frame.right = rounded(frame.right * float(gain));
    }
}
