/*
 * Counts frames from `first` over `next` to `end`, through all repeats, and turns that count into
 * places in the sound. `read` takes its frames from the sound or from the generator and then
 * softens a beginning part-way; `skip` moves the same count on without output.
 */
#include "device/SoundStream.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

namespace {

constexpr double framesPerMillisecond = soundFramesPerSecond / 1000.0;

// A sound that begins in the middle of a wave would click. For this many frames it grows instead.
constexpr std::int64_t fadeIn = 256;

void grow(std::span<SoundFrame> frames, std::int64_t passed) {
    // `passed` goes on from piece to piece: frame 64 of the stream is at 64 / 256, a quarter of
    // its strength.
    for (SoundFrame& frame : frames) {
        if (passed >= fadeIn) return;
        const float grown = float(passed++) / fadeIn;
        frame = {frame.left * grown, frame.right * grown};
    }
}

} // namespace

// A sound of 44100 frames, started at 500 ms with two repeats, has `first` 22050 and `end` 132300:
// only the first round is shortened.
SoundStream::SoundStream(std::shared_ptr<const Sound> what, double start, unsigned repeats)
    : sound(std::move(what))
    , first(std::llround(std::clamp(start, 0.0, sound->milliseconds()) * framesPerMillisecond))
    , next(first)
    , end(sound->frames() * (std::int64_t{repeats} + 1)) {}

SoundStream::SoundStream(SoundGenerator generator)
    : generator(std::move(generator))
    , end(std::numeric_limits<std::int64_t>::max()) {}

std::size_t SoundStream::read(std::span<SoundFrame> out) {
    // Taken before `next` moves on, as `grow` needs the place of the piece's first frame.
    const std::int64_t before = passed();
    const std::size_t written = sound ? copy(out) : generate(out);
    if (first > 0) grow(out.first(written), before);
    return written;
}

std::size_t SoundStream::copy(std::span<SoundFrame> out) {
    std::size_t written = 0;
    while (written < out.size() && !ended()) {
        // At 44000 of 44100 frames, a piece of 4096 gets 100 from this round and 3996 from the
        // next, which begins at 0.
        const std::int64_t place = next % sound->frames();
        const std::size_t count = sound->read(place, &out[written], out.size() - written);
        written += count;
        next += count;
    }
    return written;
}

std::size_t SoundStream::generate(std::span<SoundFrame> out) {
    const std::size_t written = generator(out);
    next += written;
    // Until a generator writes too little, its end is out of reach.
    if (written < out.size()) end = next;
    return written;
}

void SoundStream::skip(std::int64_t frames) {
    if (sound) {
        next = std::min(next + frames, end);
        return;
    }
    while (frames > 0 && !ended()) {
        std::array<SoundFrame, 1024> unheard;
        const auto count = std::min<std::size_t>(unheard.size(), frames);
        frames -= read(std::span(unheard).first(count));
    }
}

double SoundStream::position(std::int64_t heard) const {
    std::int64_t place = first + heard;
    // At the very end the remainder would be 0, so the full length is given instead.
    if (sound) place = place < end ? place % sound->frames() : sound->frames();
    return place / framesPerMillisecond;
}
