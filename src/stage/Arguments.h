// The Arguments of a cue's command, each with what it is when the cue leaves it out.
#pragma once

#include "data/Value.h"

#include <algorithm>
#include <cstdint>

class Arguments {
public:
    explicit Arguments(const std::vector<Value>& values)
        : values(values) {}

    double number(std::size_t place, double otherwise) const {
        return place < values.size() ? values[place].number(otherwise) : otherwise;
    }
    std::uint32_t whole(std::size_t place, std::uint32_t otherwise = 0) const {
        const double value = number(place, otherwise);
        return value >= 1 ? static_cast<std::uint32_t>(std::min(value, 4294967295.0)) : 0;
    }
    bool isText(std::size_t place) const { return place < values.size() && values[place].text(); }
    std::string text(std::size_t place) const { return isText(place) ? *values[place].text() : ""; }

private:
    const std::vector<Value>& values;
};
