#include "tools/packer/theatre/Theatre.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {

namespace fs = std::filesystem;

// A beach with two slides that change places. A crab has its double, and a shell is the extra.
class TheatreTest : public testing::Test {
protected:
    TheatreTest()
        : folder(fs::temp_directory_path() / ("theatre-" + std::to_string(getpid()))) {
        fs::create_directories(folder);
        std::ofstream(folder / "set.json") << R"({"icons": {}})";
        std::ofstream(folder / "art") << "picture crab box 0 0 40 20 ff0000\n"
                                         "picture extra box 0 0 10 10 ffffff\n";
    }

    ~TheatreTest() override { fs::remove_all(folder); }

    // What the clip of an arrangement shows after these directions.
    Timeline play(const std::string& key, const std::string& directions) {
        const DataNode text = DataNode::read("slide\n\toption\n\t\tcrab 100 1100\n"
                                             "slide\n\toption\n\t\textra extra 300 900\n"
                                             "stage still\nclip *\n" +
                                                 directions,
                                             "scene");
        const DataNode gestures = DataNode::read("", "gestures");
        const Scene scene = Scene::read(text, "beach");
        Art art(folder / "set.json", {folder / "art"});
        const std::vector<ClipSheet> clips = {{key, 30, {}, {}, {{"extra", 1, 30}}}};
        PackageContent package;
        Theatre(scene, clips, gestures, art).addClip(package, clips[0]);
        for (const auto& [name, definition] : package.definitions)
            if (name == "Anm_beach_" + key)
                return *std::get<std::shared_ptr<const Timeline>>(definition);
        return {};
    }

    static Pose pose(const Timeline& clip, const std::string& name, int frame) {
        const auto part = std::ranges::find(clip.parts, name, &Part::name);
        return part == clip.parts.end() ? Pose{} : part->poseAt(frame);
    }

    const fs::path folder;
};

} // namespace

TEST_F(TheatreTest, TheExtraLiesWhereThePlayerHasSeenIt) {
    EXPECT_EQ(pose(play("11_21", ""), "extra", 1).x, 1136 + 300);
    EXPECT_EQ(pose(play("21_11", ""), "extra", 1).x, 300);
}

TEST_F(TheatreTest, WhoIsLikeAnotherGoesTheSameWay) {
    const Timeline clip = play("11_21", "\t1 twin is crab, twin like crab 0 -500\n"
                                        "\t11 crab glides 200 1000 in 10\n"
                                        "\t26 twin alone, crab glides 500 in 60\n");
    EXPECT_EQ(pose(clip, "crab", 10).x, 100);
    EXPECT_NEAR(pose(clip, "crab", 15).x, 150, 1);
    EXPECT_NEAR(pose(clip, "twin", 15).x, 150, 1);
    EXPECT_NEAR(pose(clip, "twin", 15).y, 550, 1);
    EXPECT_NEAR(pose(clip, "crab", 30).x, 225, 1); // cut off by the end, and not hurried
    EXPECT_NEAR(pose(clip, "twin", 30).x, 200, 1);
}

TEST_F(TheatreTest, WhateverStandsInASlotCanBeDirected) {
    EXPECT_EQ(pose(play("11_21", "\t5 slot1 at 700 1000\n"), "crab", 5).x, 700);
    EXPECT_EQ(pose(play("21_11", "\t5 slot2 at 700 1000\n"), "crab", 5).x, 700);
}
