// A PlayableOption is one slide's share of a play: the slide, the option that it shows and the
// state of that option.
#pragma once

#include <cstdint>
#include <string>

struct PlayableOption {
    std::string slideId;
    std::string id;
    std::uint32_t state = 1;

    std::string toString() const { // for the debug log
        return "[sl: " + slideId + ",opt:" + id + ",st:" + std::to_string(state) + "]";
    }
};
