/*
 * Checks masks of 32 bits against lists of bits with the lowest first, and what happens to bits
 * beyond the mask.
 */
#include "utils/BitmaskUtils.h"

#include <gtest/gtest.h>

using Bits = std::vector<bool>;

TEST(BitmaskUtils, MasksAndListsOfBitsAreTheSame) {
    // A list ends with its highest set bit, so 5 gives three entries; 0 still gives one.
    const std::pair<std::uint32_t, Bits> cases[] = {
        {0, {false}}, {2, {false, true}}, {5, {true, false, true}}, {4294967295u, Bits(32, true)}};
    for (const auto& [mask, bits] : cases) {
        EXPECT_EQ(BitmaskUtils::uintToBoolVector(mask), bits);
        EXPECT_EQ(BitmaskUtils::uintFromBoolVector(bits), mask);
    }
    EXPECT_EQ(BitmaskUtils::uintFromBoolVector({}), 0u);
    // Of forty set bits the last eight are dropped, and the mask is full.
    EXPECT_EQ(BitmaskUtils::uintFromBoolVector(Bits(40, true)), 4294967295u);
}

TEST(BitmaskUtils, BitsAreSetAndReadWithinTheMask) {
    struct Case {
        std::uint32_t mask, bit;
        bool on;
        std::uint32_t changed;
    };
    // Setting bit 1 turns 5 into 7. Bits from 32 on change nothing and read as false, even after
    // being set.
    for (const auto& [mask, bit, on, changed] : {Case{5, 1, true, 7},
                                                 {5, 0, false, 4},
                                                 {5, 4, true, 21},
                                                 {0, 31, true, 2147483648u},
                                                 {0, 32, true, 0},
                                                 {5, 40, false, 5}}) {
        EXPECT_EQ(BitmaskUtils::uintSetBit(mask, bit, on), changed);
        EXPECT_EQ(BitmaskUtils::uintGetBit(changed, bit), on && bit < 32);
    }
}

TEST(BitmaskUtils, NewPicturesAreThoseNotViewedYet) {
    // 13 is 1101 and 5 is 0101 in binary; what 13 has alone is 1000, or 8.
    EXPECT_EQ(BitmaskUtils::uintNegBitmask(13, 5), 8u);
    EXPECT_EQ(BitmaskUtils::uintNegBitmask(13, 0), 13u);
    EXPECT_EQ(BitmaskUtils::uintNegBitmaskBoolVector(13, 5), Bits({false, false, false, true}));
    EXPECT_EQ(BitmaskUtils::uintNegBitmaskBoolVector(5, 5), Bits({false}));
}
