// The AssetPack holds the files that are installed beside the program itself, as a phone's store
// delivers them. Here it is a folder.
#pragma once

#include "data/Bytes.h"

#include <filesystem>
#include <optional>

class AssetPack {
public:
    explicit AssetPack(std::filesystem::path folder);

    // All bytes of an asset such as "levels/village.pack"; nothing when the pack has none of that
    // name, or isn't there. Throws a DataError when the asset can't be read.
    std::optional<Bytes> read(const std::filesystem::path& asset) const;

private:
    std::filesystem::path folder;
};
