/*
 * Feeds lines of gestures to Gestures one by one and checks which directions a word gets, and
 * when.
 */
#include "tools/packer/theatre/Gestures.h"

#include <gtest/gtest.h>

TEST(Gestures, TellWhoDoesWhatAndHowMuchLater) {
    const DataNode file = DataNode::read("door*  hero reach door-80, +3 door shake\n"
                                         "\t+10 hero scared, +2 hero says worried\n"
                                         "doorSlam  door shut",
                                         "gestures");
    Gestures gestures;
    for (const DataNode& line : file.children()) gestures.add(line);

    // Both lines fit doorSlam; the earlier one counts. Its second row starts again from the
    // beginning, so +10 means 10 and not 13, and +2 then makes 12.
    const std::vector<Direction>* const directions =
        gestures.of("doorSlam", {1}); // the first that fits
    ASSERT_TRUE(directions);
    std::string told;
    for (const Direction& direction : *directions)
        told +=
            direction.role + ' ' + direction.verb + ' ' + std::to_string(direction.delay) + '\n';
    EXPECT_EQ(told, "hero reach 0\ndoor shake 3\nhero scared 10\nhero says 12\n");
    EXPECT_FALSE(gestures.of("window", {1}));
}
