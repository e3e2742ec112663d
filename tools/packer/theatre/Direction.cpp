/*
 * Turns a line of text and the lines nested below it into one flat list of directions, in reading
 * order. `read` goes from comma to comma, then calls itself for each line below and hands down a
 * copy of `common`, which gathers delay and conditions. A condition therefore reaches what follows
 * it in its line and below, but not the lines beside it. The directions point to their lines for
 * error messages, so the data must outlive them.
 */
#include "tools/packer/theatre/Direction.h"

#include "data/DataError.h"

#include <algorithm>

namespace {

bool isDelay(const std::string& word) {
    return (word.starts_with('+') || word.starts_with('-')) && toNumber(word);
}

// `common` has what holds for the whole line: its delay, and the conditions above it.
void read(const DataNode& line, std::size_t first, Direction common,
          std::vector<Direction>& directions) {
    const auto& words = line.tokens();
    common.line = &line;
    for (auto from = words.begin() + std::min(first, words.size()); from != words.end();) {
        const auto comma = std::find(from, words.end(), ",");
        Direction direction = common;
        // Delays add up: "-5" in a line delayed by 12 gives 7. `direction` is a copy, so this ends
        // at the comma.
        if (isDelay(*from)) direction.delay += int(*toNumber(*from++));
        if (comma - from < 2) line.fail("a role and what it does");
        if (*from == "if" || *from == "unless") {
            // The check above leaves at least one word after "if", which isSo relies on when it
            // reads the first.
            common.conditions.push_back({*from == "if", {from + 1, comma}, direction.delay});
        } else {
            direction.role = from[0];
            direction.verb = from[1];
            direction.words.assign(from + 2, comma);
            directions.push_back(std::move(direction));
        }
        // After the last phrase there is no comma to step over, and going past the end would break
        // the loop.
        from = comma == words.end() ? comma : comma + 1;
    }
    for (const DataNode& below : line.children()) {
        // The delay is taken off here and reading starts behind it; left in place it would count
        // for the first phrase alone.
        const bool delayed = isDelay(below.word(0));
        Direction later = common;
        if (delayed) later.delay += int(below.number(0));
        read(below, delayed ? 1 : 0, later, directions);
    }
}

} // namespace

double Direction::number(std::size_t index, double otherwise) const {
    if (index >= words.size()) return otherwise;
    const std::optional<double> number = toNumber(words[index]);
    if (!number) fail("a number in place of \"" + words[index] + "\"");
    return *number;
}

// Directions without a line name their role and verb instead.
void Direction::fail(std::string_view expected) const {
    if (line) line->fail(expected);
    throw DataError(role + ' ' + verb + ": expected " + std::string(expected));
}

std::vector<Direction> readDirections(const DataNode& line, std::size_t first) {
    std::vector<Direction> directions;
    read(line, first, {}, directions);
    return directions;
}
