// A WordReader reads a recipe's line, or a part of it up to a comma, word by word.
#pragma once

#include "data/DataNode.h"
#include "stage/Geometry.h"

#include <optional>
#include <string>
#include <string_view>

class WordReader {
public:
    // Reads on from the word at `first`. In a recipe for panels of any width, `panel` is the width
    // wanted, and a number may be written as a share of it, such as "50%" or "100%-14".
    explicit WordReader(const DataNode& line, std::size_t first = 0, double panel = 0)
        : line(line)
        , next(first)
        , panel(panel) {}

    bool ended() const { return !line.has(next) || line.word(next) == ","; }
    bool atNumber() const { return !ended() && reading(line.word(next)); }

    // Steps over the next word when it is this one.
    bool take(std::string_view word);

    const std::string& word(std::string_view expected) { return line.word(next++, expected); }
    double number(std::string_view expected);
    double numberOr(double otherwise) { return atNumber() ? number("") : otherwise; }
    Point point(); // two numbers, X Y

    [[noreturn]] void fail(std::string_view expected) const { line.fail(expected); }

private:
    std::optional<double> reading(std::string_view word) const;

    const DataNode& line;
    std::size_t next;
    double panel;
};
