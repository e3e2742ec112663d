/*
 * Checks that a Value can be asked for any kind of content and answers with a fallback where it
 * holds another, which values count as true, and that a slice of Bytes stays inside its buffer.
 */
#include "data/Value.h"

#include <cmath>
#include <gtest/gtest.h>

TEST(Value, AnswersForWhatItIs) {
    const Value record = Value::object({{"level", 3}, {"mask", 4294967295.0}, {"denied", true}});
    EXPECT_EQ(record["level"].number(), 3);
    EXPECT_EQ(record["mask"].number(), 4294967295.0);
    EXPECT_TRUE(record["denied"].truth());
    EXPECT_TRUE(record["end"].isUndefined());
    EXPECT_EQ(record["end"].number(-1), -1);
    // A number has no members, so the lookup gives an undefined value that can be asked further. A
    // chain of lookups needs no check at each step.
    EXPECT_EQ(record["level"]["deeper"].text(), nullptr);
    EXPECT_TRUE(record.items().empty());

    const Value table = Value::vector({record, record});
    EXPECT_EQ(table.items().size(), 2u);
    EXPECT_NE(table.vector(), nullptr);
    EXPECT_EQ(table.array(), nullptr);
    // Nothing is converted: the text "12" is no number, so the fallback 7 comes back, and the
    // number 12 is no text.
    EXPECT_EQ(Value("12").number(7), 7);
    EXPECT_EQ(Value("12").textOr("none"), "12");
    EXPECT_EQ(Value(12).textOr("none"), "none");
}

TEST(Value, IsTrueUnlessItIsNothing) {
    for (const Value& value : {Value(), Value(Value::Null()), Value(0), Value(NAN), Value("")})
        EXPECT_FALSE(value.truth());
    // Text is true unless empty, so "0" is true, and so are a list and Bytes with nothing in them.
    for (const Value& value : {Value(-1), Value("0"), Value::list({}), Value(Bytes())})
        EXPECT_TRUE(value.truth());
}

TEST(Bytes, SliceStaysWithin) {
    const Bytes bytes({1, 2, 3, 4});
    const auto part = [&](std::size_t from, std::size_t length) {
        const Bytes slice = bytes.slice(from, length);
        return std::vector<int>(slice.begin(), slice.end());
    };
    EXPECT_EQ(part(1, 2), (std::vector{2, 3}));
    // Adding 3 to SIZE_MAX would wrap around, so the length has to be cut by what is left, here
    // one byte.
    EXPECT_EQ(part(3, SIZE_MAX), (std::vector{4}));
    EXPECT_TRUE(part(9, 1).empty());
    // The offsets add up, 1 + 1 = 2, in the same buffer.
    EXPECT_EQ(bytes.slice(1, 3).slice(1, 9).begin(), bytes.begin() + 2);
}
