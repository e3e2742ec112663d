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
    // The bytes of an Ogg Vorbis file, of one channel or two. Throws a DataError when they are
    // something else. Making a sound costs next to nothing: it is decoded as it is read.
    explicit Sound(Bytes encoded);
    ~Sound();

    // The bytes that it was made from, for whoever puts it into a file.
    const Bytes& encoded() const { return file; }

    std::int64_t frames() const { return length; }
    double milliseconds() const { return 1000.0 * length / soundFramesPerSecond; }

    // Copies up to `count` frames from the frame `first` on; gives how many there were. It is
    // quickest where the last reading ended. What is damaged in the recording reads as silence.
    std::size_t read(std::int64_t first, SoundFrame* out, std::size_t count) const;

private:
    class Decoder;

    Bytes file;
    std::int64_t length = 0;
    std::int64_t lastPage = 0; // the frame at which the file's last page begins
    mutable std::unique_ptr<Decoder> decoder;
};
