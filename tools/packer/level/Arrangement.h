// An Arrangement is what the player has put together when he presses play, read back from the key
// that names its clip.
#pragma once

#include "tools/packer/level/Scene.h"

class Arrangement {
public:
    // All counted from 0.
    struct Choice {
        std::size_t slide = 0, option = 0, state = 0;

        bool operator==(const Choice&) const = default;
    };

    // How the level begins.
    explicit Arrangement(const Scene& scene);

    // From a key in any of its forms, such as "12_23" or "2_112_211"; throws a DataError when no
    // arrangement has it.
    Arrangement(const Scene& scene, const std::string& key);

    std::size_t initialState = 0;
    std::vector<Choice> slots; // from left to right

    const SceneOption& optionIn(std::size_t slot) const;
    const std::vector<Prop>& thingsIn(std::size_t slot) const;

private:
    const Scene* scene;
};
