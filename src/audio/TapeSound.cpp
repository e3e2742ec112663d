#include "audio/TapeSound.h"

#include <algorithm>

namespace {

constexpr std::int64_t framesAtOnce = 4096;
constexpr std::int64_t framesPrepared = 8192;

} // namespace

TapeSound::TapeSound(std::shared_ptr<const Sound> recording)
    : sound(std::move(recording))
    , length(std::max<std::int64_t>(sound->frames() / framesAtOnce * framesAtOnce / 2, 1)) {}

void TapeSound::prepare(Winding direction, double position) {
    winding = direction;
    moveTo(position);
    read(framesPrepared);
}

void TapeSound::start(Winding direction, double position) {
    winding = direction;
    moveTo(position);
    if (!ready.empty()) moveOn(framesPrepared);
}

std::size_t TapeSound::play(std::span<SoundFrame> out) {
    std::size_t written = 0;
    while (written < out.size()) {
        if (heard == ready.size()) {
            read(framesAtOnce);
            moveOn(framesAtOnce);
            if (ready.empty()) break;
        }
        const auto count = std::min(out.size() - written, ready.size() - heard);
        std::copy_n(ready.begin() + heard, count, out.begin() + written);
        heard += count;
        written += count;
    }
    return written;
}

double TapeSound::position() const {
    return sound->milliseconds() * place / length;
}

void TapeSound::moveTo(double position) {
    place = length * position / std::max(sound->milliseconds(), 1.0);
}

void TapeSound::moveOn(std::int64_t frames) {
    place += winding == Winding::Back ? -frames : frames;
    while (place < 0) place += length;
    while (place > length) place -= length;
}

void TapeSound::read(std::int64_t frames) {
    std::vector<SoundFrame> block(frames);
    block.resize(sound->read(place, block.data(), block.size()));
    if (winding == Winding::Back) std::reverse(block.begin(), block.end());

    ready.clear();
    for (std::size_t i = 0; i < block.size(); i += 2) ready.push_back(block[i]);
    heard = 0;
}
