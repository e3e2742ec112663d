/*
 * Computes sound frames, packs them as Ogg Vorbis in memory and wraps the bytes in a Sound, so the
 * tests need no sound files. The encoder of libsndfile writes through callbacks into a growing
 * vector, which becomes the result once the encoder is closed.
 */
#include "Recording.h"

#include <sndfile.h>

#include <cmath>

namespace {

// Stands in for a file; libsndfile hands it back to each callback as the user pointer.
struct Growing {
    std::vector<std::uint8_t> bytes;

    static sf_count_t size(void* self) {
        return sf_count_t(static_cast<Growing*>(self)->bytes.size());
    }
    // Any seek ends up at the end, as the stream is only written front to back. The place to write
    // is therefore the size, which also answers where the file stands.
    static sf_count_t seek(sf_count_t, int, void* self) { return size(self); }
    static sf_count_t write(const void* from, sf_count_t count, void* self) {
        const auto* first = static_cast<const std::uint8_t*>(from);
        auto& bytes = static_cast<Growing*>(self)->bytes;
        bytes.insert(bytes.end(), first, first + count);
        return count;
    }
};

} // namespace

Bytes encode(const std::vector<SoundFrame>& frames, int channels, int rate) {
    Growing file;
    // There is no reading callback, because the file is opened for writing only.
    SF_VIRTUAL_IO io{Growing::size, Growing::seek, nullptr, Growing::write, Growing::size};
    SF_INFO info{0, rate, channels, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0, 0};
    SNDFILE* const out = sf_open_virtual(&io, SFM_WRITE, &info, &file);
    std::vector<float> samples;
    const auto write = [&] {
        sf_write_float(out, samples.data(), sf_count_t(samples.size()));
        samples.clear();
    };
    for (const SoundFrame& frame : frames) {
        samples.push_back(frame.left);
        if (channels == 2) samples.push_back(frame.right);
        // 8192 is even, so a batch never ends between the left and the right sample of a frame.
        if (samples.size() == 8192) write(); // a long recording is more than the encoder takes
    }
    write();
    // Closing writes out what the encoder still holds, so the bytes may be taken only afterwards.
    sf_close(out);
    return Bytes(std::move(file.bytes));
}

std::shared_ptr<const Sound> recording(const std::vector<SoundFrame>& frames) {
    return std::make_shared<Sound>(encode(frames));
}

std::shared_ptr<const Sound> minuteOfSilence() {
    // Encoded once, at the first call; later callers share it.
    static const auto silence = recording(std::vector<SoundFrame>(60 * soundFramesPerSecond));
    return silence;
}

std::vector<SoundFrame> wanderingTone(double seconds) {
    std::vector<SoundFrame> frames(std::size_t(seconds * soundFramesPerSecond));
    for (std::size_t i = 0; i < frames.size(); ++i) {
        // The sine bends the pitch: the phase grows by 0.022 to 0.038 a frame. The right side runs
        // 1.7 times as fast and is quieter, so swapped sides would show.
        const double turn = 0.03 * i + 40 * std::sin(i * 0.0002);
        frames[i] = {float(0.5 * std::sin(turn)), float(0.3 * std::cos(1.7 * turn))};
    }
    return frames;
}
