/*
 * Passes sounds on to a recording speaker and notes how long the recording is at the start of
 * each, so that loudness can find the sound again in what was heard.
 */
#include "story/Ear.h"

#include <algorithm>

std::shared_ptr<SoundChannel> Ear::play(std::shared_ptr<const Sound> sound, double start,
                                        unsigned repeats, SoundMix mix) {
    starts.push_back({heard.size(), sound, mix.volume});
    return speaker->play(std::move(sound), start, repeats, mix);
}

std::shared_ptr<SoundChannel> Ear::play(SoundGenerator generator, SoundMix mix) {
    return speaker->play(std::move(generator), mix);
}

// What else there is has nothing to do with the sound and cancels out.
double Ear::loudness(const Start& start) const {
    std::vector<SoundFrame> original(soundFramesPerSecond / 2);
    // At most half a second is compared, and less where the sound or the recording is shorter.
    original.resize(start.sound->read(0, original.data(), original.size()));
    original.resize(std::min(original.size(), heard.size() - start.frame));
    double alike = 0, whole = 0;
    // Samples of 2 and 4 that are heard as 1 and 2 make alike 10 and whole 20, which gives 0.5.
    for (std::size_t frame = 0; frame < original.size(); ++frame) {
        const SoundFrame& there = heard[start.frame + frame];
        alike += there.left * original[frame].left + there.right * original[frame].right;
        whole += original[frame].left * original[frame].left +
                 original[frame].right * original[frame].right;
    }
    return whole > 0 ? alike / whole : 0;
}
