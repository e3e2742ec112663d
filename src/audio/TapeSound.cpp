#include "audio/TapeSound.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::int64_t framesAtOnce = 4096;
constexpr std::int64_t framesPrepared = 8192;

} // namespace

TapeSound::TapeSound(std::shared_ptr<const Sound> recording)
    : sound(std::move(recording))
    , length(std::max<std::int64_t>(sound->frames() / framesAtOnce * framesAtOnce / 2, 1)) {}

void TapeSound::prepare(Winding direction, double position) {
    winding = direction;
    place = placeAt(position);
    read(framesPrepared);
}

void TapeSound::start(Winding direction, double position) {
    winding = direction;
    beginning = placeAt(position);
    place = ready.empty() ? beginning : wound(beginning, framesPrepared);
}

std::size_t TapeSound::play(std::span<SoundFrame> out) {
    std::size_t written = 0;
    while (written < out.size()) {
        if (played == ready.size()) {
            read(framesAtOnce);
            place = wound(place, framesAtOnce);
            if (ready.empty()) break;
        }
        const auto count = std::min(out.size() - written, ready.size() - played);
        std::copy_n(ready.begin() + played, count, out.begin() + written);
        played += count;
        written += count;
    }
    return written;
}

double TapeSound::positionAfter(double heard) const {
    const auto frames = std::llround(2 * heard * soundFramesPerSecond / 1000);
    return sound->milliseconds() * wound(beginning, frames) / length;
}

std::int64_t TapeSound::placeAt(double position) const {
    return length * position / std::max(sound->milliseconds(), 1.0);
}

// The end of the tape is a place on it, from which it goes on at the beginning.
std::int64_t TapeSound::wound(std::int64_t from, std::int64_t frames) const {
    std::int64_t to = winding == Winding::Back ? from - frames : from + frames;
    while (to < 0) to += length;
    while (to > length) to -= length;
    return to;
}

void TapeSound::read(std::int64_t frames) {
    std::vector<SoundFrame> block(frames);
    block.resize(sound->read(place, block.data(), block.size()));
    if (winding == Winding::Back) std::reverse(block.begin(), block.end());

    ready.clear();
    for (std::size_t i = 0; i < block.size(); i += 2) ready.push_back(block[i]);
    played = 0;
}
