// A LevelText is what the folder of a level says of its slides and its clips.
#pragma once

#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Scene.h"

#include <filesystem>

struct LevelText {
    explicit LevelText(const std::filesystem::path& folder);

    Scene scene;
    std::vector<ClipSheet> clips;
};

// What a folder is called, whether or not its path ends with a slash.
std::string nameOf(const std::filesystem::path& folder);
