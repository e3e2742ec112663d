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

    // How far the tape has got, in milliseconds of the sound.
    double position() const;

private:
    void moveTo(double position);
    void moveOn(std::int64_t frames);
    void read(std::int64_t frames);

    std::shared_ptr<const Sound> sound;
    std::int64_t length; // of the tape, in frames
    std::int64_t place = 0;
    Winding winding = Winding::Forward;
    std::vector<SoundFrame> ready; // frames to be heard next
    std::size_t heard = 0;         // how many of them have been
};
