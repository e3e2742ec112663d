/*
 * Walks through one line's words with a single position, which moves on only past a word that was
 * used, so a caller can test for one thing and then try another.
 */
#include "tools/packer/art/WordReader.h"

#include <charconv>

bool WordReader::take(std::string_view word) {
    const bool here = !ended() && line.word(next) == word;
    if (here) ++next;
    return here;
}

double WordReader::number(std::string_view expected) {
    const std::optional<double> number = reading(line.word(next, expected));
    if (!number) line.fail(expected);
    ++next;
    return *number;
}

Point WordReader::point() {
    const double x = number("how far to the right");
    return {x, number("how far down")};
}

std::optional<double> WordReader::reading(std::string_view word) const {
    const char* const end = word.data() + word.size();
    const auto read = [end](const char*& at) {
        if (at != end && *at == '+') ++at;
        double number = 0;
        const auto [rest, error] = std::from_chars(at, end, number);
        at = error == std::errc() ? rest : nullptr;
        return number;
    };

    // Null after a failed read and short of the end after "12abc", so both give no number. For a
    // panel of 200, "100%-14" is 200 and then 186.
    const char* at = word.data();
    double number = read(at);
    if (at && at != end && *at == '%' && panel > 0) {
        number *= panel / 100;
        if (++at != end) number += read(at);
    }
    if (at != end) return std::nullopt;
    return number;
}
