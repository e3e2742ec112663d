/*
 * Checks that the states of two endings survive the way into one number and back.
 */
#include "utils/EndingStateManager.h"

#include <gtest/gtest.h>

TEST(EndingStateManager, PacksTheStatesIntoOneNumber) {
    struct Case {
        std::uint32_t first, second, code;
    };
    // The code is first + 3 * second, so {2, 1} gives 2 + 3 = 5.
    for (const auto& [first, second, code] :
         {Case{0, 0, 0}, {1, 0, 1}, {0, 1, 3}, {2, 1, 5}, {1, 2, 7}, {2, 2, 8}}) {
        EndingStateManager endings(2);
        endings.setEnding(0, first);
        endings.setEnding(1, second);
        EXPECT_EQ(endings.encodeState(), code);

        EndingStateManager read(2);
        // Nine is the third place's unit, which two endings leave unread.
        read.decodeState(code + 9); // a third ending's state, which nobody knows any more
        EXPECT_EQ(read.getEnding(0), first);
        EXPECT_EQ(read.getEnding(1), second);
        EXPECT_EQ(read.getEnding(2), EndingStateManager::ENDING_UNSELECTED);
        read.reset();
        EXPECT_EQ(read.encodeState(), 0u);
    }
}
