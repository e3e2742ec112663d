// An Ear is a speaker that remembers what was played when, and everything that could be heard.
#pragma once

#include "device/Speaker.h"

#include <vector>

class Ear : public Speaker {
public:
    struct Start {
        std::size_t frame; // of the recording
        std::shared_ptr<const Sound> sound;
        double volume;
    };

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override;
    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override;
    void advance(double seconds) override { speaker->advance(seconds); }

    // How loud the sound is heard from its start on, whatever else sounds with it: 1 is as it was
    // recorded, and 0 is not at all.
    double loudness(const Start& start) const;

    std::vector<Start> starts;

private:
    std::vector<SoundFrame> heard;
    const std::unique_ptr<Speaker> speaker = recordingSpeaker(
        [this](auto frames) { heard.insert(heard.end(), frames.begin(), frames.end()); });
};
