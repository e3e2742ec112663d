#include "tools/packer/level/Listing.h"
#include "tools/packer/level/LevelText.h"

#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

TEST(Listing, ShowsWhatTheClipsOfAPackageDo) {
    Timeline clip{42};
    clip.cues = {{7, {{"playFX", {"heroVHit", 0.75}}}}, {42, {{"stop", {}}, {"goOn", {2}}}}};
    PackageContent package;
    package.definitions.emplace_back("meadow/tree", std::make_shared<Timeline>());
    package.definitions.emplace_back("Anm_meadow_12", std::make_shared<Timeline>(clip));
    EXPECT_EQ(listClips(readPackage(writePackage(package), "meadow.pack")),
              "Anm_meadow_12 42: 7 playFX(\"heroVHit\", 0.75) | 42 stop(); goOn(2)\n");
}

// The clips of the first levels, each as long as it should be and with every cue in its frame.
TEST(Listing, ShowsTheFirstLevelsAsTheyShouldBe) {
    for (const std::string codename : {"village", "house"}) {
        std::string listed;
        for (const ClipSheet& clip : LevelText("levels/" + codename).clips)
            if (!clip.key.starts_with("Tut_")) // a hint does nothing but move
                listed += listClip(clip.className(codename), clip.frames, clip.cues);
        std::stringstream expected;
        expected << std::ifstream("tests/packer/clips/" + codename).rdbuf();
        EXPECT_EQ(listed, expected.str());
    }
}
