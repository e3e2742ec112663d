// A PhoneSpeaker makes a speaker as slow as that of a phone, where it matters. The game for phones
// asks for the effects of its clips four frames before they are to be heard; this machine would
// sound them a tenth of a second too soon. So whatever is asked of a sound that goes with a picture
// is done that much later. Everything else sounds at once.
#pragma once

#include "device/Speaker.h"

#include <vector>

class PhoneSpeaker : public Speaker {
public:
    explicit PhoneSpeaker(std::unique_ptr<Speaker> speaker)
        : speaker(std::move(speaker)) {}

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override;
    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override;
    void advance(double seconds) override;

private:
    class LateChannel;

    const std::unique_ptr<Speaker> speaker;
    std::vector<std::shared_ptr<LateChannel>> channels;
};
