/*
 * Checks an Ogg Vorbis file by its header bytes and page marks alone, and leaves the decoding to
 * libsndfile. The constructor takes the length and the start of the last page from the file's last
 * two pages. The first reading that falls inside the sound makes the Decoder, which stays for
 * later ones and remembers the frame it has come to. Since even a const reading moves that state,
 * two threads must not read one Sound at the same time.
 */
#include "device/Sound.h"

#include "data/DataError.h"

#include <sndfile.h>

#include <algorithm>
#include <array>
#include <cstring>
#include <string_view>
#include <utility>

namespace {

// A file that claims to last longer is taken for damaged.
constexpr std::int64_t longest = std::int64_t{3600} * soundFramesPerSecond;

// An Ogg file is a row of pages. Each says at its beginning up to which frame the sound has come
// by its end.
constexpr std::string_view pageMark = "OggS";

// The lowest byte comes first: 44 AC 00 00 in hexadecimal gives 68 + 172 * 256 = 44100. More than
// eight bytes would shift beyond the number's 64 bits.
std::int64_t littleEndian(std::string_view bytes) {
    std::uint64_t number = 0;
    for (std::size_t i = 0; i < bytes.size(); ++i)
        number |= std::uint64_t{std::uint8_t(bytes[i])} << (8 * i);
    return number;
}

// The position fills bytes 6 to 13. A page cut off before that counts as 0, which the constructor
// refuses as a length.
std::int64_t endOfPage(std::string_view page) {
    return page.size() < 14 ? 0 : littleEndian(page.substr(6, 8));
}

} // namespace

// Reads a file in memory, frame after frame.
class Sound::Decoder {
public:
    explicit Decoder(Bytes bytes)
        : bytes(std::move(bytes)) {
        // The library keeps `this` and calls back through it, already while opening, so a Decoder
        // must stay where it is and can't be copied.
        SF_VIRTUAL_IO io{size, seek, read, nullptr, tell};
        file = sf_open_virtual(&io, SFM_READ, &info, this);
        // `read` has room for two samples a frame. Without a file the library gives no frames, and
        // all reads as silence.
        if (info.channels > 2) sf_close(std::exchange(file, nullptr));
    }
    ~Decoder() { sf_close(file); }
    Decoder(const Decoder&) = delete;
    Decoder& operator=(const Decoder&) = delete;

    std::int64_t next() const { return frame; }

    // The library finds a place for certain only when it comes from the beginning, and in the last
    // page it finds none exactly: there the way is read.
    void moveTo(std::int64_t wanted, std::int64_t lastPage) {
        // With the last page at 100000 and 102500 wanted, it seeks to 100000 and then reads away
        // 1024, 1024 and 452 frames.
        frame = std::min(wanted, lastPage);
        sf_seek(file, 0, SEEK_SET);
        sf_seek(file, frame, SEEK_SET);
        std::array<SoundFrame, 1024> passed;
        while (frame < wanted)
            read(passed.data(), std::min<std::size_t>(passed.size(), wanted - frame));
    }

    void read(SoundFrame* out, std::size_t count) {
        float* const samples = &out->left;
        const std::size_t got = sf_readf_float(file, samples, count);
        // The single channel fills only the front of `out`. Spreading it from the back overwrites
        // no sample that is still needed: of three, the last goes to places 4 and 5 first.
        if (info.channels == 1)
            for (std::size_t i = got; i-- > 0;) out[i] = {samples[i], samples[i]};
        std::fill(out + got, out + count, SoundFrame{});
        // Counts what was asked for, not what was got: otherwise the loop in `moveTo` would never
        // end where the library gives nothing.
        frame += count;
    }

private:
    static Decoder& self(void* data) { return *static_cast<Decoder*>(data); }
    static sf_count_t size(void* data) { return self(data).bytes.size(); }
    static sf_count_t tell(void* data) { return self(data).place; }

    static sf_count_t seek(sf_count_t offset, int whence, void* data) {
        const sf_count_t from = whence == SEEK_SET   ? 0
                                : whence == SEEK_CUR ? tell(data)
                                                     : size(data);
        // A place beyond the end would make the count in `read` negative.
        return self(data).place = std::clamp<sf_count_t>(from + offset, 0, size(data));
    }

    static sf_count_t read(void* out, sf_count_t count, void* data) {
        count = std::min(count, size(data) - tell(data));
        std::memcpy(out, self(data).bytes.data() + tell(data), count);
        self(data).place += count;
        return count;
    }

    Bytes bytes;
    sf_count_t place = 0; // in the bytes
    SF_INFO info{};
    SNDFILE* file;
    std::int64_t frame = 0;
};

Sound::Sound(Bytes encoded)
    : file(std::move(encoded)) {
    const std::string_view text(reinterpret_cast<const char*>(file.data()), file.size());
    // The first packet begins at byte 28; its channels stand at byte 39 and its rate at 40 to 43,
    // hence at least 44 bytes.
    if (!text.starts_with(pageMark) || text.size() < 44 || text.substr(28, 7) != "\1vorbis")
        throw DataError("A sound is no Ogg Vorbis file");
    if (littleEndian(text.substr(39, 1)) > 2 ||
        littleEndian(text.substr(40, 4)) != soundFramesPerSecond)
        throw DataError("A sound has more than two channels or a rate other than 44.1 kHz");

    const std::size_t last = text.rfind(pageMark);
    length = endOfPage(text.substr(last));
    if (length <= 0 || length > longest) throw DataError("A sound is empty or damaged");
    // The last page begins where the one before it ends. With a single page, `lastPage` stays 0
    // and every move decodes from the beginning.
    if (last > 0)
        lastPage = std::clamp<std::int64_t>(endOfPage(text.substr(text.rfind(pageMark, last - 1))),
                                            0, length);
}

Sound::~Sound() = default;

std::size_t Sound::read(std::int64_t first, SoundFrame* out, std::size_t count) const {
    if (first < 0 || first >= length) return 0;
    count = std::min<std::size_t>(count, length - first);
    if (!decoder) decoder = std::make_unique<Decoder>(file);
    if (decoder->next() != first) decoder->moveTo(first, lastPage);
    decoder->read(out, count);
    return count;
}
