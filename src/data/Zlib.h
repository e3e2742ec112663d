// Compression of files, in the zlib format.
#pragma once

#include "data/Bytes.h"

Bytes compress(const Bytes& plain);

// Throws a DataError when the bytes are damaged or would grow beyond `limit`.
Bytes decompress(const Bytes& packed, std::size_t limit = std::size_t{1} << 30);
