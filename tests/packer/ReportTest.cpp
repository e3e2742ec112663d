#include "tools/packer/level/Report.h"
#include "packer/Scenes.h"
#include "tools/packer/level/CueFile.h"

#include <gtest/gtest.h>

// A level of two plays: the first is won with option 2, which turns it to its second state.
TEST(Report, TellsWhatAnArrangementLacksAndWhatNeverPlays) {
    const Scene scene = sceneOf({3}, 2);
    const auto clips = readCues(DataNode::read(R"(
keys play
clip 1_11 1_13 2_12
	9   birds, stop
clip 1_12
	9   stop, setSlideOptionState 1 2 2, goOn 2
clip 2_122
	1   playFXLoop wind
	9   stop, goOn
)",
                                               "cues"),
                                scene);
    EXPECT_EQ(Report(scene, clips).print({"SFX_wind"}), "meadow: 4 of 6 arrangements have a clip\n"
                                                        "  no clip (2): 2_11 2_13\n"
                                                        "  never play (1): 2_12\n"
                                                        "  effects without a sound (1): birds\n");
}
