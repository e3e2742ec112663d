/*
 * Reads whole numbers and stretches from the words of a line and fails the line, with the caller's
 * description of what was expected, when they don't fit.
 */
#include "tools/packer/level/Numbers.h"

#include <charconv>
#include <cmath>

int readWhole(const DataNode& line, std::size_t index, int least, int most,
              std::string_view expected) {
    const double number = line.number(index, expected);
    // The range is checked before the cast, which would be undefined for a double that no int can
    // hold.
    if (number < least || number > most || number != std::floor(number)) line.fail(expected);
    return static_cast<int>(number);
}

Stretch readStretch(const DataNode& line, std::size_t index, int most, std::string_view expected) {
    const std::string& word = line.word(index, expected);
    const char* const end = word.data() + word.size();
    Stretch stretch;
    const char* rest = std::from_chars(word.data(), end, stretch.from).ptr;
    if (rest == end)
        stretch.to = stretch.from;
    else if (*rest == '-' && rest + 1 != end)
        rest = std::from_chars(rest + 1, end, stretch.to).ptr;
    else if (*rest == '-')
        ++rest;
    // "7-" leaves `to` at mostFrames, so an open end passes only where `most` is at least that
    // large.
    if (rest != end || stretch.from < 1 || stretch.to < stretch.from || stretch.to > most)
        line.fail(expected);
    return stretch;
}
