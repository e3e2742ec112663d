/*
 * Checks the level table both ways: the real order file is read, written, decompressed and decoded
 * as AMF3 before its rows are compared with fixed values, and short made-up texts have to be
 * refused.
 */
#include "tools/packer/level/LevelTable.h"
#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"

#include <gtest/gtest.h>

TEST(LevelTable, HoldsEveryLevelOfTheGame) {
    const auto levels = readLevelTable(DataNode::readFile("levels/order"));
    const Value rows = readAmf3(decompress(writeLevelTable(levels)));
    ASSERT_TRUE(rows.vector());
    ASSERT_EQ(rows.items().size(), 49);

    // Levels with a single play are left out, so the map names just those that are played more
    // often.
    std::map<std::string, int> plays;
    std::vector<bool> extras(15);
    for (const Value& row : rows.items()) {
        if (row["plays"].number() > 1) plays[*row["codename"].text()] = row["plays"].number();
        // Extras count from 1: number 15 sets the last of the 15 flags, and a 16 would make at()
        // throw.
        if (row["extra"].number() > 0) extras.at(row["extra"].number() - 1) = true;
    }
    EXPECT_EQ(plays, (std::map<std::string, int>{{"bomb", 3},
                                                 {"bridge", 2},
                                                 {"flood", 3},
                                                 {"goose", 2},
                                                 {"greenhouse", 2},
                                                 {"scaffold", 3},
                                                 {"shapes", 3},
                                                 {"siege", 2},
                                                 {"spaceship", 3}}));
    EXPECT_EQ(extras, std::vector<bool>(15, true));
    EXPECT_EQ(*rows.items()[0]["codename"].text(), "village");
    EXPECT_EQ(*rows.items()[46]["codename"].text(), "final");
    EXPECT_EQ(*rows.items()[48]["codename"].text(), "ending2");
}

TEST(LevelTable, RefusesWhatCanOnlyBeThereOnce) {
    const auto read = [](const char* text) { readLevelTable(DataNode::read(text, "order")); };
    // The three texts break one rule each: a codename twice, an extra number twice, a level with
    // no plays.
    EXPECT_THROW(read("house Key key\nhouse Door door"), DataError);
    EXPECT_THROW(read("house Key key extra 1\nmine Rails pick extra 1"), DataError);
    EXPECT_THROW(read("house Key key plays 0"), DataError);
}
