// A Voice is a channel with all that it plays. Without an output nothing is heard of it, and it
// only counts the time.
#pragma once

#include "device/SoundQueue.h"
#include "device/SoundStream.h"

#include <optional>

class Voice : public SoundChannel {
public:
    Voice(SoundStream what, SoundMix mix, const SoundOutput* output);

    double position() const override;
    void setMix(SoundMix mix) override;
    void stop() override;

    // Lets so many frames pass.
    void advance(std::int64_t frames);

    bool playing() const { return state == Playing; }
    bool finished() const { return !playing() && !queue; }

    // Calls `onEnd` if the sound has ended by itself.
    void reportEnd();

    // From then on it is not heard any more.
    void leaveOutput() { queue.reset(); }

private:
    std::int64_t heard() const;
    void feed();

    SoundStream stream;
    std::optional<SoundQueue> queue;
    enum { Playing, Stopped, Ended } state = Playing;
    std::int64_t last = 0;   // the frames that had been heard when it stopped or ended
    std::int64_t fading = 0; // the frames that it still has to grow silent in
};
