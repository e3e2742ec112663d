// A SoundStream is all that one channel plays, from its first frame to its last: a sound with its
// repeats, or whatever a generator makes.
#pragma once

#include "device/Speaker.h"

class SoundStream {
public:
    SoundStream(std::shared_ptr<const Sound> sound, double start, unsigned repeats);
    explicit SoundStream(SoundGenerator generator);

    // Writes the next frames and gives how many they were: fewer than there is room for only at
    // the end.
    std::size_t read(std::span<SoundFrame> out);

    // Lets frames pass that nobody will hear. Only a generator has to make them.
    void skip(std::int64_t frames);

    std::int64_t passed() const { return next - first; }
    bool ended() const { return next >= end; }

    // Milliseconds into the sound when so many frames of the stream have been heard.
    double position(std::int64_t heard) const;

private:
    std::size_t copy(std::span<SoundFrame> out);
    std::size_t generate(std::span<SoundFrame> out);

    std::shared_ptr<const Sound> sound;
    SoundGenerator generator;

    // In frames, counted through all repeats.
    std::int64_t first = 0, next = 0, end;
};
