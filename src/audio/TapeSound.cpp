/*
 * Reads a recording in blocks, drops every second frame and hands out the rest through play. A
 * tape is started before it is played; preparing it earlier leaves a first block in `ready`. Since
 * rwffPosition runs ahead with the reading, the place that is heard is worked out from `beginning`
 * instead.
 */
#include "audio/TapeSound.h"

#include <algorithm>
#include <cmath>

namespace {

// How many frames are read at a time, and how many ahead of the start.
constexpr std::int64_t rwffBuffer = 4096;
constexpr std::int64_t rwffPreBuffer = 8192;

} // namespace

// 100000 frames hold 24 whole blocks, 98304 frames, so the tape has 49152. It is never shorter
// than 1, or wrapping would not end and positionAfter would divide by 0.
TapeSound::TapeSound(std::shared_ptr<const Sound> recording)
    : sound(std::move(recording))
    , rwffMaxPosition(std::max<std::int64_t>(sound->frames() / rwffBuffer * rwffBuffer / 2, 1)) {}

void TapeSound::prepare(Winding direction, double position) {
    winding = direction;
    rwffPosition = placeAt(position);
    read(rwffPreBuffer);
}

void TapeSound::start(Winding direction, double position) {
    winding = direction;
    beginning = placeAt(position);
    rwffPosition = ready.empty() ? beginning : wound(beginning, rwffPreBuffer);
}

std::size_t TapeSound::play(std::span<SoundFrame> out) {
    std::size_t written = 0;
    while (written < out.size()) {
        if (played == ready.size()) {
            read(rwffBuffer);
            rwffPosition = wound(rwffPosition, rwffBuffer);
            // Nothing could be read, and going on would loop for ever.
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
    // Twice the time heard, as every second frame is skipped.
    const auto frames = std::llround(2 * heard * soundFramesPerSecond / 1000);
    return sound->milliseconds() * wound(beginning, frames) / rwffMaxPosition;
}

std::int64_t TapeSound::placeAt(double position) const {
    // On a tape of 49152 frames, 2000 ms of a sound of 8000 ms is frame 12288; positionAfter
    // scales the other way.
    return rwffMaxPosition * position / std::max(sound->milliseconds(), 1.0);
}

// The end of the tape is a place on it, from which it goes on at the beginning.
std::int64_t TapeSound::wound(std::int64_t from, std::int64_t frames) const {
    // Back 4096 from 1000 gives -3096, which wraps to 46056 on a tape of 49152.
    std::int64_t to = winding == Winding::Back ? from - frames : from + frames;
    while (to < 0) to += rwffMaxPosition;
    while (to > rwffMaxPosition) to -= rwffMaxPosition;
    return to;
}

void TapeSound::read(std::int64_t frames) {
    std::vector<SoundFrame> block(frames);
    // Fewer frames may come than were asked for; the rest must not be heard.
    block.resize(sound->read(rwffPosition, block.data(), block.size()));
    if (winding == Winding::Back) std::reverse(block.begin(), block.end());

    ready.clear();
    for (std::size_t i = 0; i < block.size(); i += 2) ready.push_back(block[i]);
    played = 0;
}
