// BitmaskUtils reads and changes the masks in which the progress record keeps the extras: bit 0,
// the lowest, stands for the first one.
#pragma once

#include <cstdint>
#include <vector>

class BitmaskUtils {
public:
    // The bits from the lowest to the highest that is set; a single false for 0.
    static std::vector<bool> uintToBoolVector(std::uint32_t val);
    static std::uint32_t uintFromBoolVector(const std::vector<bool>& vec);

    // A mask has 32 bits: those beyond are never set and can't be.
    static std::uint32_t uintSetBit(std::uint32_t val, std::uint32_t bitPos, bool on = true);
    static bool uintGetBit(std::uint32_t val, std::uint32_t bitPos);

    // The bits of the value that the mask lacks.
    static std::uint32_t uintNegBitmask(std::uint32_t val, std::uint32_t valMask);
    static std::vector<bool> uintNegBitmaskBoolVector(std::uint32_t val, std::uint32_t valMask);
};
