/*
 * Checks how a Play spells its initial state and its options as a key, and how its fixed number of
 * slots is filled.
 */
#include "core/Play.h"

#include <gtest/gtest.h>

TEST(Play, SpellsItsKeyInEachForm) {
    struct Case {
        std::uint32_t initialState;
        std::vector<PlayableOption> options;
        std::string compact, play, full, states;
    };
    // An option without a state has state 1. The compact form drops each 1, the initial state's
    // too; the play form always leads with the initial state; the full form adds each option's
    // state as well. The last column has those states but leads only with an initial state other
    // than 1.
    const Case cases[] = {
        {1,
         {{"1", "1"}, {"3", "1"}, {"2", "2"}},
         "11_31_22",
         "1_11_31_22",
         "1_111_311_221",
         "111_311_221"},
        {2, {{"1", "1", 2}}, "2_112", "2_112", "2_112", "2_112"},
        {2,
         {{"1", "1"}, {"2", "1", 2}, {"3", "1"}},
         "2_11_212_31",
         "2_11_212_31",
         "2_111_212_311",
         "2_111_212_311"},
        {1, {{"1", "10"}}, "110", "1_110", "1_1101", "1101"},
        {1, {}, "", "1", "1", ""},
        {2, {}, "2", "2", "2", "2"},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.full);
        Play play(expected.initialState, expected.options.size());
        play.setPlayableOptions(expected.options);
        EXPECT_EQ(play.toString(), expected.compact);
        EXPECT_EQ(play.toStringStrict(Play::STRING_STRICT_MODE_OPTSTATE), expected.states);
        EXPECT_EQ(play.toStringStrict(Play::STRING_STRICT_MODE_PLAY), expected.play);
        EXPECT_EQ(play.toStringStrict(), expected.full);
    }
}

TEST(Play, TakesNothingBeyondItsSlots) {
    Play play(1, 2);
    // The slots are 0 and 1, so slide "3" with slot '3' - '1' = 2 is dropped.
    for (const char* slide : {"1", "2", "3"}) play.addPlayableOptionAt({slide, "4"}, *slide - '1');
    EXPECT_EQ(play.toString(), "14_24");
    // A shorter list overwrites just the slots it reaches: slot 1 keeps "24".
    play.setPlayableOptions({{"3", "1", 2}});
    EXPECT_EQ(play.toString(), "312_24");
    EXPECT_EQ(play.combination().front().toString(), "[sl: 3,opt:1,st:2]");
}
