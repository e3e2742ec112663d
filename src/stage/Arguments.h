// The Arguments of a cue's command, each with what it is when the cue leaves it out.
#pragma once

#include "data/Value.h"

#include <algorithm>
#include <cstdint>

class Arguments {
public:
    explicit Arguments(const std::vector<Value>& values)
        : values(values) {}

    double number(std::size_t place, double otherwise) const { return at(place).number(otherwise); }
    std::uint32_t whole(std::size_t place, std::uint32_t otherwise = 0) const {
        const double value = number(place, otherwise);
        return value >= 1 ? std::uint32_t(std::min(value, 4294967295.0)) : 0;
    }
    bool isText(std::size_t place) const { return at(place).text(); }
    std::string text(std::size_t place) const { return at(place).textOr(""); }

private:
    const Value& at(std::size_t place) const {
        static const Value nothing;
        return place < values.size() ? values[place] : nothing;
    }

    const std::vector<Value>& values;
};
