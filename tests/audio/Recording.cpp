/*
 * Encodes frames as Ogg Vorbis with libsndfile and wraps the bytes in a Sound, so tests need no
 * sound files. The library writes through a set of callbacks into a growing block of memory, which
 * is handed over once the file is closed. The encoding is lossy, so a test that needs exact frames
 * has to read them back from the Sound.
 */
#include "Recording.h"

#include <cstring>
#include <sndfile.h>

namespace {

struct Memory {
    std::vector<std::uint8_t> bytes;
    sf_count_t place = 0;

    static sf_count_t length(void* self) { return static_cast<Memory*>(self)->bytes.size(); }
    static sf_count_t tell(void* self) { return static_cast<Memory*>(self)->place; }
    static sf_count_t seek(sf_count_t offset, int from, void* self) {
        auto& memory = *static_cast<Memory*>(self);
        const sf_count_t start = from == SEEK_SET   ? 0
                                 : from == SEEK_CUR ? memory.place
                                                    : length(self);
        return memory.place = start + offset;
    }
    // The file is opened for writing only, so there is nothing to read.
    static sf_count_t read(void*, sf_count_t, void*) { return 0; }
    static sf_count_t write(const void* from, sf_count_t count, void* self) {
        auto& memory = *static_cast<Memory*>(self);
        // Grows but never shrinks: writing 10 bytes at place 20 of 100 leaves the other 90 as they
        // were.
        memory.bytes.resize(std::max<std::size_t>(memory.bytes.size(), memory.place + count));
        std::memcpy(memory.bytes.data() + memory.place, from, count);
        memory.place += count;
        return count;
    }
};

} // namespace

std::shared_ptr<const Sound> recording(const std::vector<SoundFrame>& frames) {
    Memory memory;
    SF_VIRTUAL_IO io{Memory::length, Memory::seek, Memory::read, Memory::write, Memory::tell};
    SF_INFO info{};
    info.samplerate = soundFramesPerSecond;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &info, &memory);
    // A whole recording at once is more than the encoder takes.
    constexpr std::size_t portion = 4096;
    // Relies on a SoundFrame being two floats side by side, left then right. Ten thousand frames
    // go in portions of 4096, 4096 and 1808.
    for (std::size_t i = 0; i < frames.size(); i += portion)
        sf_writef_float(file, &frames[i].left, std::min(portion, frames.size() - i));
    // Closing writes out what the encoder still holds, so the bytes may be moved away only after
    // it.
    sf_close(file);
    return std::make_shared<Sound>(Bytes(std::move(memory.bytes)));
}

std::shared_ptr<const Sound> minuteOfSilence() {
    // Encoded at the first call and then shared, since a minute takes time to encode and many
    // tests ask for it.
    static const auto silence = recording(std::vector<SoundFrame>(60 * soundFramesPerSecond));
    return silence;
}
