/*
 * Checks that what compress packs comes back unchanged from decompress, and that cut or altered
 * data is refused with a DataError.
 */
#include "data/Zlib.h"
#include "data/DataError.h"

#include <algorithm>
#include <gtest/gtest.h>

TEST(Zlib, UnpacksWhatItPacked) {
    for (const std::size_t size : {0, 1, 100'000, 3'000'000}) {
        std::vector<std::uint8_t> content(size);
        // Runs of 1000 equal bytes, with the value starting over after 256 runs.
        for (std::size_t i = 0; i < size; ++i) content[i] = std::uint8_t(i / 1000);
        const Bytes plain(std::move(content));
        const Bytes packed = compress(plain);
        const Bytes unpacked = decompress(packed, size);
        EXPECT_TRUE(std::ranges::equal(unpacked, plain));
    }
    // Three bytes come out where the second argument allows two.
    EXPECT_THROW(decompress(compress(Bytes({1, 2, 3})), 2), DataError);
}

TEST(Zlib, RefusesDamage) {
    const Bytes packed =
        compress(Bytes(std::vector<std::uint8_t>{'v', 'i', 'l', 'l', 'a', 'g', 'e'}));
    for (std::size_t i = 0; i < packed.size(); ++i) {
        // Each cut is refused, from no bytes at all to all but the last.
        EXPECT_THROW(decompress(packed.slice(0, i)), DataError);
        std::vector<std::uint8_t> damaged(packed.begin(), packed.end());
        // Flips four bits of one byte at a time, so the header, the packed data and the checksum
        // each get their turn.
        damaged[i] ^= 0x55;
        EXPECT_THROW(decompress(Bytes(damaged)), DataError) << i;
    }
}
