// An Arrangement is what the player has put together when he presses play, read back from the key
// that names its clip.
#pragma once

#include "tools/packer/level/Scene.h"

#include <string>
#include <vector>

struct Arrangement {
    // All counted from 0.
    struct Choice {
        std::size_t slide = 0, option = 0, state = 0;
    };

    std::size_t initialState = 0;
    std::vector<Choice> slots; // from left to right

    // How the level begins.
    explicit Arrangement(const Scene& scene);

    // From a key in any of its forms, such as "12_23" or "2_112_211".
    Arrangement(const Scene& scene, const std::string& key);
};
