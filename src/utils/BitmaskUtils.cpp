/*
 * Turns masks into lists of bits and back, and sets, clears or reads single bits.
 */
#include "utils/BitmaskUtils.h"

namespace {

constexpr std::uint32_t maskBits = 32;

// Shifting a 32-bit number by 32 or more is undefined in C++. A place beyond the mask gives 0
// instead, so setting it changes nothing and reading it gives false.
std::uint32_t bitAt(std::uint32_t place) {
    return place < maskBits ? 1u << place : 0;
}

} // namespace

std::vector<bool> BitmaskUtils::uintToBoolVector(std::uint32_t val) {
    std::vector<bool> vec;
    // Tests after pushing, so that 0 still yields one entry; 6 gives false, true, true.
    do vec.push_back(val & 1);
    while (val >>= 1);
    return vec;
}

std::uint32_t BitmaskUtils::uintFromBoolVector(const std::vector<bool>& vec) {
    std::uint32_t val = 0;
    for (std::uint32_t place = 0; place < vec.size(); ++place)
        if (vec[place]) val |= bitAt(place);
    return val;
}

std::uint32_t BitmaskUtils::uintSetBit(std::uint32_t val, std::uint32_t bitPos, bool on) {
    return on ? val | bitAt(bitPos) : val & ~bitAt(bitPos);
}

bool BitmaskUtils::uintGetBit(std::uint32_t val, std::uint32_t bitPos) {
    return val & bitAt(bitPos);
}

std::uint32_t BitmaskUtils::uintNegBitmask(std::uint32_t val, std::uint32_t valMask) {
    return val & ~valMask;
}

std::vector<bool> BitmaskUtils::uintNegBitmaskBoolVector(std::uint32_t val, std::uint32_t valMask) {
    return uintToBoolVector(uintNegBitmask(val, valMask));
}
