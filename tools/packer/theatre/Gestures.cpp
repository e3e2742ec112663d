#include "tools/packer/theatre/Gestures.h"

#include "data/DataError.h"

#include <algorithm>
#include <fnmatch.h>

namespace {

bool fits(const std::string& pattern, const std::string& effect) {
    return fnmatch(pattern.c_str(), effect.c_str(), 0) == 0;
}

} // namespace

double Direction::number(std::size_t index, double otherwise) const {
    if (index >= words.size()) return otherwise;
    const std::optional<double> number = toNumber(words[index]);
    if (!number) fail("a number in place of \"" + words[index] + "\"");
    return *number;
}

void Direction::fail(std::string_view expected) const {
    if (line) line->fail(expected);
    throw DataError(role + ' ' + verb + ": expected " + std::string(expected));
}

std::vector<Direction> readDirections(const DataNode& line, std::size_t first) {
    std::vector<Direction> directions;
    const auto& words = line.tokens();
    for (auto from = words.begin() + std::min(first, words.size()); from != words.end();) {
        const auto comma = std::find(from, words.end(), ",");
        const bool later = from->starts_with('+');
        const int delay = later ? int(line.number(from - words.begin())) : 0;
        if (later) ++from;
        if (comma - from < 2) line.fail("a role and what it does");
        directions.push_back({from[0], from[1], {from + 2, comma}, &line, delay});
        from = comma == words.end() ? comma : comma + 1;
    }
    for (const DataNode& below : line.children()) {
        const bool later = below.word(0).starts_with('+');
        for (Direction& direction : readDirections(below, later ? 1 : 0)) {
            direction.delay += later ? int(below.number(0)) : 0;
            directions.push_back(std::move(direction));
        }
    }
    return directions;
}

void Gestures::add(const DataNode& line) {
    gestures.push_back({line.word(0), readDirections(line, 1)});
}

const std::vector<Direction>* Gestures::of(const std::string& effect) const {
    const auto found = std::find_if(gestures.begin(), gestures.end(), [&](const Gesture& gesture) {
        return fits(gesture.effect, effect);
    });
    return found == gestures.end() ? nullptr : &found->directions;
}
