#include "tools/packer/sound/Recording.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <ebur128.h>
#include <memory>
#include <numbers>
#include <sndfile.h>
#include <stdexcept>

namespace {

constexpr double ceiling = 0.7; // leaves room for what the encoding adds

double amplitude(double decibels) {
    return std::pow(10, decibels / 20);
}

float heightOf(SoundFrame frame) {
    return std::max(std::abs(frame.left), std::abs(frame.right));
}

float peakOf(const Recording& recording) {
    float peak = 0;
    for (const SoundFrame frame : recording) peak = std::max(peak, heightOf(frame));
    return peak;
}

// Leaves quiet samples alone and rounds off those that would go beyond the ceiling.
float rounded(float sample) {
    constexpr float knee = 0.5F, room = float(ceiling) - knee;
    const float height = std::abs(sample);
    if (height <= knee) return sample;
    return std::copysign(knee + room * std::tanh((height - knee) / room), sample);
}

// What libsndfile writes, kept in memory.
struct MemoryFile {
    std::vector<std::uint8_t> content;
    sf_count_t place = 0;

    static MemoryFile& of(void* file) { return *static_cast<MemoryFile*>(file); }

    static SF_VIRTUAL_IO access() {
        return {
            [](void* file) { return sf_count_t(of(file).content.size()); },
            [](sf_count_t offset, int whence, void* file) {
                MemoryFile& self = of(file);
                if (whence == SEEK_CUR) offset += self.place;
                if (whence == SEEK_END) offset += sf_count_t(self.content.size());
                return self.place = offset;
            },
            [](void* into, sf_count_t count, void* file) {
                MemoryFile& self = of(file);
                count =
                    std::clamp<sf_count_t>(sf_count_t(self.content.size()) - self.place, 0, count);
                std::copy_n(self.content.begin() + self.place, count,
                            static_cast<std::uint8_t*>(into));
                self.place += count;
                return count;
            },
            [](const void* from, sf_count_t count, void* file) {
                MemoryFile& self = of(file);
                if (self.place + count > sf_count_t(self.content.size()))
                    self.content.resize(std::size_t(self.place + count));
                std::copy_n(static_cast<const std::uint8_t*>(from), count,
                            self.content.begin() + self.place);
                self.place += count;
                return count;
            },
            [](void* file) { return of(file).place; },
        };
    }
};

std::uint32_t oggChecksum(const std::uint8_t* page, std::size_t size) {
    static const std::array<std::uint32_t, 256> table = [] {
        std::array<std::uint32_t, 256> entries{};
        for (std::uint32_t i = 0; i < 256; ++i) {
            entries[i] = i << 24;
            for (int bit = 0; bit < 8; ++bit)
                entries[i] = (entries[i] << 1) ^ (entries[i] >> 31 ? 0x04c11db7U : 0U);
        }
        return entries;
    }();
    std::uint32_t sum = 0;
    for (std::size_t i = 0; i < size; ++i) sum = (sum << 8) ^ table[(sum >> 24) ^ page[i]];
    return sum;
}

// The encoder gives every stream a number by chance. The same score must give the same bytes, so
// every page is given the number 1 and the checksum that goes with it.
void forgetStreamNumber(std::vector<std::uint8_t>& file) {
    constexpr std::size_t numberAt = 14, checksumAt = 22, segmentsAt = 26, headerSize = 27;
    const auto write = [&](std::size_t at, std::uint32_t value) {
        for (int i = 0; i < 4; ++i) file[at + std::size_t(i)] = std::uint8_t(value >> (8 * i));
    };
    for (std::size_t page = 0; page + headerSize < file.size();) {
        const std::size_t segments = file[page + segmentsAt];
        std::size_t size = headerSize + segments;
        for (std::size_t i = 0; i < segments; ++i) size += file[page + headerSize + i];
        write(page + numberAt, 1);
        write(page + checksumAt, 0);
        write(page + checksumAt, oggChecksum(&file[page], size));
        page += size;
    }
}

} // namespace

void trim(Recording& recording) {
    constexpr std::size_t lead = soundFramesPerSecond / 1000, fade = soundFramesPerSecond / 12;
    const float peak = peakOf(recording);
    const auto sounds = [&](double decibels) {
        return [limit = peak * float(amplitude(decibels))](SoundFrame f) {
            return heightOf(f) > limit;
        };
    };
    const auto last = std::find_if(recording.rbegin(), recording.rend(), sounds(-44)).base();
    recording.erase(last, recording.end());
    const auto first = std::ranges::find_if(recording, sounds(-32));
    const auto before = std::min<std::ptrdiff_t>(first - recording.begin(), lead);
    recording.erase(recording.begin(), first - before);

    const std::size_t length = std::min(fade, recording.size() / 4);
    for (std::size_t i = 0; i < length; ++i) {
        const float left = float(i) / float(length);
        SoundFrame& frame = recording[recording.size() - 1 - i];
        frame.left *= left;
        frame.right *= left;
    }
}

double loudnessOf(const Recording& recording, bool isMusic) {
    constexpr std::size_t hop = soundFramesPerSecond / 20;
    const std::unique_ptr<ebur128_state, void (*)(ebur128_state*)> meter(
        ebur128_init(2, soundFramesPerSecond, EBUR128_MODE_I | EBUR128_MODE_M),
        [](ebur128_state* state) { ebur128_destroy(&state); });
    if (!meter) throw std::bad_alloc();

    double loudness = -70;
    for (std::size_t at = 0; at < recording.size(); at += hop) {
        const std::size_t count = std::min(hop, recording.size() - at);
        ebur128_add_frames_float(meter.get(), &recording[at].left, count);
        double moment = 0;
        ebur128_loudness_momentary(meter.get(), &moment);
        loudness = std::max(loudness, moment);
    }
    if (isMusic) ebur128_loudness_global(meter.get(), &loudness);
    return loudness;
}

void level(Recording& recording, bool isMusic, double share) {
    constexpr double effectLoudness = -15, musicLoudness = -19;
    constexpr double mostRounding = 1.7; // how far a peak may go beyond the ceiling
    const double peak = peakOf(recording);
    if (peak == 0) return;
    const double wanted = isMusic ? musicLoudness : effectLoudness;
    const double gain = share * std::min(amplitude(wanted - loudnessOf(recording, isMusic)),
                                         mostRounding * ceiling / peak);
    for (SoundFrame& frame : recording) {
        frame.left = rounded(frame.left * float(gain));
        frame.right = rounded(frame.right * float(gain));
    }
}

Bytes encode(const Recording& recording) {
    MemoryFile file;
    SF_VIRTUAL_IO access = MemoryFile::access();
    SF_INFO format{.samplerate = soundFramesPerSecond,
                   .channels = 2,
                   .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* const writer = sf_open_virtual(&access, SFM_WRITE, &format, &file);
    if (!writer) throw std::runtime_error(std::string("No sound file: ") + sf_strerror(nullptr));
    double quality = 0.5; // less can be heard at the seam of a loop
    sf_command(writer, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder needs room for all that it is given at once.
    constexpr std::size_t portion = 4096;
    for (std::size_t at = 0; at < recording.size(); at += portion)
        sf_writef_float(writer, &recording[at].left,
                        sf_count_t(std::min(portion, recording.size() - at)));
    sf_close(writer);
    forgetStreamNumber(file.content);
    return Bytes(std::move(file.content));
}
