// A Sound is a recording that can be read from any place in it, as stereo frames at 44.1 kHz.
#pragma once

#include "data/Bytes.h"

#include <cstdint>
#include <memory>

// A moment of stereo sound: the left sample, then the right one.
struct SoundFrame {
    float left = 0, right = 0;
};

constexpr int soundFramesPerSecond = 44100;

class Sound {
public:
    // The bytes of an Ogg Vorbis file. Throws a DataError when they are none.
    explicit Sound(Bytes encoded);
    ~Sound();

    // The bytes that it was made from, for whoever puts it into a file.
    const Bytes& encoded() const;

    std::int64_t frames() const;
    double milliseconds() const;

    // Copies up to `count` frames from the frame `first` on; gives how many there were.
    std::size_t read(std::int64_t first, SoundFrame* out, std::size_t count) const;

private:
    struct Decoder;
    std::unique_ptr<Decoder> decoder;
};
