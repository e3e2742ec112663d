/*
 * Looks up a file below the pack's folder and reads it whole.
 */
#include "device/AssetPack.h"

#include "device/Files.h"

#include <algorithm>

AssetPack::AssetPack(std::filesystem::path folder)
    : folder(std::move(folder)) {}

std::optional<Bytes> AssetPack::read(const std::filesystem::path& asset) const {
    // Joining an absolute path would discard the folder. The count goes by path components, so
    // "a..b" is allowed while "a/../b" isn't.
    const bool outside = asset.is_absolute() || std::count(asset.begin(), asset.end(), "..") > 0;
    std::error_code unreachable;
    // With the error code, a missing folder gives false here instead of an exception.
    if (outside || !std::filesystem::is_regular_file(folder / asset, unreachable)) return {};
    return readFile(folder / asset);
}
