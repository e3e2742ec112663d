/*
 * Reads the table of levels from its text and packs it for the game. readLevelTable turns each
 * line into a Level and refuses duplicates, and writeLevelTable puts the levels as AMF3 objects
 * into one compressed vector. Both keep the order of the lines.
 */
#include "tools/packer/level/LevelTable.h"

#include "data/Amf3.h"
#include "data/Zlib.h"
#include "tools/packer/level/Numbers.h"

#include <set>

namespace {

// CODENAME TITLE SUBJECT, and then perhaps plays NUMBER and extra NUMBER. The subject is for the
// level map, see art/LevelStrip.h.
Level readLevel(const DataNode& line) {
    Level level;
    level.codename = line.word(0);
    level.title = line.word(1, "the level's title");
    // Word 2, the subject, is skipped here. The rest is read in pairs of a word and its number, in
    // either order.
    for (std::size_t word = 3; line.has(word); word += 2) {
        const std::uint32_t number = readWhole(line, word + 1, 1, 32, "a number from 1 to 32");
        if (line.word(word) == "plays")
            level.numPlays = number;
        else if (line.word(word) == "extra")
            level.extra = number;
        else
            line.fail("plays or extra");
    }
    return level;
}

} // namespace

std::vector<Level> readLevelTable(const DataNode& file) {
    std::vector<Level> levels;
    std::set<std::string> codenames;
    std::set<std::uint32_t> extras;
    for (const DataNode& line : file.children()) {
        const Level level = readLevel(line);
        if (!codenames.insert(level.codename).second) line.fail("each level once");
        // An extra of 0 means that the level hides none, so any number of levels may have it.
        if (level.extra > 0 && !extras.insert(level.extra).second)
            line.fail("an extra that no other level hides");
        levels.push_back(level);
    }
    return levels;
}

Bytes writeLevelTable(const std::vector<Level>& levels) {
    std::vector<Value> rows;
    for (const Level& level : levels) rows.push_back(level.toObject());
    return compress(writeAmf3(Value::vector(std::move(rows))));
}
