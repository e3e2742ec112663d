#include "utils/BitmaskUtils.h"

namespace {

constexpr std::uint32_t maskBits = 32;

std::uint32_t bitAt(std::uint32_t place) {
    return place < maskBits ? 1u << place : 0;
}

} // namespace

std::vector<bool> BitmaskUtils::uintToBoolVector(std::uint32_t value) {
    std::vector<bool> bits;
    do bits.push_back(value & 1);
    while (value >>= 1);
    return bits;
}

std::uint32_t BitmaskUtils::uintFromBoolVector(const std::vector<bool>& bits) {
    std::uint32_t value = 0;
    for (std::uint32_t place = 0; place < bits.size(); ++place)
        if (bits[place]) value |= bitAt(place);
    return value;
}

std::uint32_t BitmaskUtils::uintSetBit(std::uint32_t value, std::uint32_t bit, bool on) {
    return on ? value | bitAt(bit) : value & ~bitAt(bit);
}

bool BitmaskUtils::uintGetBit(std::uint32_t value, std::uint32_t bit) {
    return value & bitAt(bit);
}

std::uint32_t BitmaskUtils::uintNegBitmask(std::uint32_t value, std::uint32_t mask) {
    return value & ~mask;
}

std::vector<bool> BitmaskUtils::uintNegBitmaskBoolVector(std::uint32_t value, std::uint32_t mask) {
    return uintToBoolVector(uintNegBitmask(value, mask));
}
