/*
 * Turns a list of levels into a strip and checks the places. Levels are 693 apart, and both
 * endings share the next place, 1386, one 250 above and one 250 below, each with its own line.
 */
#include "tools/packer/art/LevelStrip.h"

#include <gtest/gtest.h>

TEST(LevelStrip, ForksBehindTheLastLevel) {
    const DataNode order = DataNode::read(
        "house Key key\nfinal Choice door\nending1 Home house\nending2 Friend dog", "order");
    const DataNode strip = writeLevelStrip(order);
    std::string places;
    for (const DataNode& line : strip.children().front().children())
        places += line.word(0) + " " + line.word(1) + " " + line.word(2) + "\n";
    EXPECT_EQ(places, "level_1 0 0\n"
                      "level/line 693 0\nlevel_2 693 0\n"
                      "level/line 1386 -250\nlevel_3 1386 -250\n"
                      "level/line 1386 250\nlevel_4 1386 250\n");
}
