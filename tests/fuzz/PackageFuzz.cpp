// Whatever a package file holds, it can be loaded or is refused with a DataError, and what was
// loaded can be written and loaded again without a change.
#include "data/DataError.h"
#include "data/Zlib.h"
#include "stage/Package.h"

#include <algorithm>
#include <cstdlib>

// Nothing is drawn here, and so no screen has to be built in.
Texture::~Texture() = default;
std::unique_ptr<Texture> Canvas::texture(int, int, const Bytes&) {
    return nullptr;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    PackageContent content;
    try {
        content = readPackage(compress(Bytes({data, data + size})), "fuzz");
    } catch (const DataError&) {
        return 0;
    }
    const Bytes written = writePackage(content);
    if (!std::ranges::equal(written, writePackage(readPackage(written, "fuzz")))) std::abort();
    return 0;
}
