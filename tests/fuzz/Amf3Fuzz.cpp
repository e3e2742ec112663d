// Whatever the bytes are, reading them gives a value or a DataError, and the value can be written
// and read again without a change.
#include "data/Amf3.h"
#include "data/DataError.h"

#include <algorithm>
#include <cstdlib>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Value value;
    try {
        value = readAmf3(Bytes({data, data + size}));
    } catch (const DataError&) {
        return 0;
    }
    const Bytes written = writeAmf3(value);
    if (!std::ranges::equal(written, writeAmf3(readAmf3(written)))) std::abort();
    return 0;
}
