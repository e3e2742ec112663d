// A TapeSound makes a sound heard as a tape that is wound: backwards or forwards, at double speed
// and an octave up.
//
// The tape holds the first half of the sound, which stands for the whole of it: a second of winding
// moves the music by about four.
#pragma once

#include "device/Sound.h"

#include <span>
#include <vector>

enum class Winding { Back, Forward };

class TapeSound {
public:
    explicit TapeSound(std::shared_ptr<const Sound> recording);

    // Reads the first frames ahead, so that the start itself is quick.
    void prepare(Winding winding, double position);

    void start(Winding winding, double position);

    // Writes the next frames and gives how many they were; a tape goes round and has no end.
    std::size_t play(std::span<SoundFrame> out);

    // Where in the sound the tape is once so much of it has been heard, all in milliseconds. More
    // than that has been played when the speaker keeps some of it ready.
    double positionAfter(double heard) const;

private:
    std::int64_t placeAt(double position) const;
    std::int64_t wound(std::int64_t from, std::int64_t frames) const;
    void read(std::int64_t frames);

    std::shared_ptr<const Sound> sound;
    std::int64_t rwffMaxPosition;  // the length of the tape, in frames
    std::int64_t rwffPosition = 0; // where it is read next
    std::int64_t beginning = 0;    // where it was started
    Winding winding = Winding::Forward;
    std::vector<SoundFrame> ready; // frames to be heard next
    std::size_t played = 0;        // how many of them have been
};
