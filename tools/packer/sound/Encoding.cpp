/*
 * Turns a recording into an Ogg Vorbis file without touching the disk. libsndfile writes through a
 * set of callbacks into a growing block of memory, which is handed the frames in portions. When
 * the writer is closed and the file complete, a second pass goes over its pages and replaces what
 * differs from run to run. Only then do the bytes leave as the result.
 */
#include "tools/packer/sound/Encoding.h"

#include <algorithm>
#include <cstdint>
#include <numeric>
#include <ogg/ogg.h>
#include <sndfile.h>
#include <stdexcept>

namespace {

// What libsndfile writes, kept in memory.
struct MemoryFile {
    std::vector<std::uint8_t> content;
    // Reading and writing share this one position, and each moves it on by what it has copied.
    sf_count_t place = 0;

    static MemoryFile& of(void* file) { return *static_cast<MemoryFile*>(file); }

    static SF_VIRTUAL_IO access() {
        // libsndfile knows these by their order alone: length, seek, read, write, tell. None of
        // them captures anything, so they can become plain function pointers; the file comes in as
        // their last argument.
        return {
            [](void* file) { return sf_count_t(of(file).content.size()); },
            [](sf_count_t offset, int whence, void* file) {
                MemoryFile& self = of(file);
                // SEEK_SET needs no change. With 100 bytes of content, an offset of -10 from the
                // end becomes place 90.
                if (whence == SEEK_CUR) offset += self.place;
                if (whence == SEEK_END) offset += sf_count_t(self.content.size());
                return self.place = offset;
            },
            [](void* into, sf_count_t count, void* file) {
                MemoryFile& self = of(file);
                // Gives no more than is left: with 100 bytes and the place at 70, a request for
                // 4096 yields 30, and at the end 0.
                count =
                    std::clamp<sf_count_t>(sf_count_t(self.content.size()) - self.place, 0, count);
                std::copy_n(self.content.begin() + self.place, count,
                            static_cast<std::uint8_t*>(into));
                self.place += count;
                return count;
            },
            [](const void* from, sf_count_t count, void* file) {
                MemoryFile& self = of(file);
                // Grows only by what reaches past the end, so going back to overwrite earlier
                // bytes keeps the rest: 20 bytes written at 90 of 100 make 110.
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

// The encoder gives every stream a number by chance. The same score must give the same bytes, so
// every page of the file is given the number 1 and the checksum that goes with it.
void forgetStreamNumber(std::vector<std::uint8_t>& file) {
    // Where an Ogg page header keeps its stream number and its count of segments. The table of
    // segment sizes follows these 27 bytes.
    constexpr std::size_t numberAt = 14, segmentsAt = 26, headerSize = 27;
    for (std::size_t at = 0; at + headerSize < file.size();) {
        std::uint8_t* const header = &file[at];
        const std::uint8_t* const sizes = header + headerSize;
        const std::size_t segments = header[segmentsAt];
        // The body is as long as its segments together. Sizes of 255, 255 and 40 make a header of
        // 30 bytes and a body of 550, so the next page begins 580 bytes further on.
        ogg_page page{header, long(headerSize + segments), header + headerSize + segments,
                      std::accumulate(sizes, sizes + segments, 0L)};
        const std::uint8_t number[] = {1, 0, 0, 0};
        std::ranges::copy(number, header + numberAt);
        // The checksum covers the header too, so it has to be worked out after the number is in
        // place.
        ogg_page_checksum_set(&page);
        at += std::size_t(page.header_len + page.body_len);
    }
}

} // namespace

Bytes encode(const Recording& recording) {
    MemoryFile file;
    SF_VIRTUAL_IO access = MemoryFile::access();
    SF_INFO format{.samplerate = soundFramesPerSecond,
                   .channels = 2,
                   .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* const writer = sf_open_virtual(&access, SFM_WRITE, &format, &file);
    if (!writer) throw std::runtime_error(std::string("No sound file: ") + sf_strerror(nullptr));
    double quality = 0.5; // less can be heard at the seam of a loop
    // Has to be set before the first frames are written.
    sf_command(writer, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    // The encoder needs room for all that it is given at once.
    constexpr std::size_t portion = 4096;
    // Counts frames, not single samples, and relies on left and right lying side by side in
    // memory. 10000 frames go out as 4096, 4096 and 1808.
    for (std::size_t at = 0; at < recording.size(); at += portion)
        sf_writef_float(writer, &recording[at].left,
                        sf_count_t(std::min(portion, recording.size() - at)));
    // Closing writes out what the encoder still holds, so the pages can't be gone through before
    // it.
    sf_close(writer);
    forgetStreamNumber(file.content);
    return Bytes(std::move(file.content));
}
