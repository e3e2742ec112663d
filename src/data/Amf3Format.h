// What the reader and the writer of AMF3 have in common.
#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

// The byte that a value begins with tells its kind.
enum Marker : std::uint8_t {
    undefinedMarker,
    nullMarker,
    falseMarker,
    trueMarker,
    integerMarker,
    doubleMarker,
    stringMarker,
    legacyXmlMarker,
    dateMarker,
    arrayMarker,
    objectMarker,
    xmlMarker,
    bytesMarker,
    integersMarker,
    unsignedsMarker,
    doublesMarker,
    vectorMarker,
    dictionaryMarker
};

// A name is copied to every place that refers to it, so a long one could fill the memory.
inline constexpr std::size_t longestName = 1000;

// As wide as the number.
template <class Number>
using Bits = std::conditional_t<sizeof(Number) == 8, std::uint64_t, std::uint32_t>;
