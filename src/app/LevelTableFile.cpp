/*
 * Unpacks the level table and turns each row into a Level, numbered from 0 by its place.
 */
#include "app/LevelTableFile.h"

#include "data/Amf3.h"
#include "data/Zlib.h"
#include "device/Files.h"

std::vector<Level> readLevelTableFile(const std::filesystem::path& path) {
    const Value table = readAmf3(decompress(readFile(path)));
    std::vector<Level> levels;
    // Anything but a vector gives an empty table, which loadConfig() rejects.
    if (!table.vector()) return levels;
    for (const Value& row : table.items()) {
        levels.push_back(Level::fromObject(row));
        levels.back().index = std::int32_t(levels.size()) - 1;
    }
    return levels;
}
