/*
 * Packs and unpacks Bytes with zlib. compress knows the largest possible result beforehand and
 * works in one call. decompress doesn't, so it lets an Inflater fill a buffer that grows until the
 * stream ends, fails or exceeds the limit, and then hands that buffer to the Bytes without a copy.
 */
#include "data/Zlib.h"

#include "data/DataError.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <new>
#include <string>
#include <zlib.h>

namespace {

using Buffer = std::unique_ptr<std::uint8_t, decltype(&std::free)>;

// For a large buffer realloc moves memory pages and copies nothing, unlike a vector that grows.
void resize(Buffer& buffer, std::size_t size) {
    void* const moved = std::realloc(buffer.get(), size);
    if (!moved) throw std::bad_alloc();
    // realloc has already dealt with the old block, so the buffer must let go of it without
    // freeing it. If realloc fails, the old block is still owned and gets freed as usual.
    static_cast<void>(buffer.release());
    buffer.reset(static_cast<std::uint8_t*>(moved));
}

// zlib counts what it is given in integers that may be smaller than ours.
uInt portion(std::size_t size) {
    return uInt(std::min<std::size_t>(size, std::numeric_limits<uInt>::max()));
}

struct Inflater : z_stream {
    explicit Inflater(const Bytes& packed)
        : z_stream() {
        // zlib only reads the input, but its field may not be const. The packed bytes must outlive
        // the Inflater.
        next_in = const_cast<Bytef*>(packed.data());
        avail_in = portion(packed.size());
        if (inflateInit(this) != Z_OK) throw std::bad_alloc();
    }
    ~Inflater() { inflateEnd(this); }

    // Writes as much as there is room for, and gives how much it was.
    std::size_t read(std::uint8_t* out, std::size_t room) {
        next_out = out;
        avail_out = portion(room);
        state = inflate(this, Z_NO_FLUSH);
        return next_out - out;
    }

    int state = Z_OK;
};

void expectEnd(int state) {
    if (state == Z_MEM_ERROR) throw std::bad_alloc();
    // decompress always offers room for output, so a lack of progress means that the input has run
    // out.
    if (state == Z_BUF_ERROR) throw DataError("the packed data ends too early");
    if (state != Z_STREAM_END) throw DataError("the packed data is damaged");
}

} // namespace

Bytes compress(const Bytes& plain) {
    uLongf size = compressBound(uLong(plain.size()));
    std::vector<std::uint8_t> packed(size);
    // compressBound rules out a buffer that is too small. The call changes size to the length
    // really used.
    if (compress(packed.data(), &size, plain.data(), uLong(plain.size())) != Z_OK)
        throw std::bad_alloc();
    packed.resize(size);
    return Bytes(std::move(packed));
}

Bytes decompress(const Bytes& packed, std::size_t limit) {
    Inflater stream(packed);
    Buffer plain(nullptr, std::free);
    std::size_t size = 0, room = 0;
    while (stream.state == Z_OK) {
        if (size == room) {
            // For 100 packed bytes the room is 1424 at first, then 2848. The one byte beyond the
            // limit tells a result that just fits from one that is too large.
            room = std::min(std::max(2 * room, 4 * packed.size() + 1024), limit + 1);
            resize(plain, room);
        }
        size += stream.read(plain.get() + size, room - size);
        if (size > limit)
            throw DataError("unpacked, the data is larger than " + std::to_string(limit) +
                            " bytes");
    }
    expectEnd(stream.state);
    // At least one byte stays, because realloc to size 0 may give a null pointer, which resize
    // takes for a lack of memory.
    resize(plain, std::max(size, std::size_t{1}));
    return Bytes({plain.release(), std::free}, size);
}
