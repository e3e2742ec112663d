/*
 * Checks how a Level is read from a table row held as a Value, how it prints itself, and what of
 * it survives being written out as an object or as XML.
 */
#include "core/Level.h"

#include <gtest/gtest.h>

TEST(Level, ReadsARowOfTheTable) {
    const Level plain = Level::fromObject(Value::object({{"codename", "bus"}, {"title", "Bus"}}));
    EXPECT_EQ(plain.toString(), "[Level -bus- Bus]");
    EXPECT_EQ(plain.numPlays, 1u);
    EXPECT_EQ(plain.extra, 0u);
    EXPECT_EQ(plain.index, -1);

    const Level full = Level::fromObject(Value::object(
        {{"codename", "flood"}, {"plays", "3"}, {"extra", 4}, {"index", 12}, {"colour", "red"}}));
    EXPECT_EQ(full.numPlays, 3u);
    EXPECT_EQ(full.extra, 4u);
    EXPECT_EQ(full.index, 12);
    EXPECT_EQ(full.toString(), "[Level -flood- null]");

    EXPECT_EQ(Level::fromObject(full.toObject()).numPlays, 3u);
    // The index 12 is lost on the way through toObject: read back, the level has -1, as a row
    // without an index does.
    EXPECT_EQ(Level::fromObject(full.toObject()).index, -1);
    // A "]]>" in the title would end its CDATA section early, so the expected text cuts it in two:
    // one section ends after "]]", the next begins with ">".
    EXPECT_EQ(
        Level("a&b", "x]]>y", 2, 5, 7).toXML(),
        "<level index=\"7\"><codename>a&amp;b</codename>"
        "<title><![CDATA[x]]]]><![CDATA[>y]]></title><plays>2</plays><extra>5</extra></level>");
}

TEST(Level, BringsOddNumbersIntoRange) {
    struct Case {
        Value plays, extra;
        std::uint32_t expectedPlays, expectedExtra;
    };
    // Fractions are cut off, so 2.9 gives 2. Plays wrap around at 2^32: -1 becomes 4294967295 and
    // 4294967298 becomes 2, while an extra of -2 stops at 0. Null counts as a missing entry, which
    // means 1 play but 0 extra; "many" gives 0 for both.
    const Case cases[] = {
        {2.9, 1.5, 2, 1},       {-1, -2, 4294967295u, 0},   {4294967298.0, Value::Null{}, 2, 0},
        {"many", "many", 0, 0}, {Value::Null{}, "7", 1, 7},
    };
    for (const Case& odd : cases) {
        const Level level =
            Level::fromObject(Value::object({{"plays", odd.plays}, {"extra", odd.extra}}));
        EXPECT_EQ(level.numPlays, odd.expectedPlays);
        EXPECT_EQ(level.extra, odd.expectedExtra);
    }
    EXPECT_EQ(Level::fromObject({}).toString(), "[Level -- null]");
}
