#include "tools/packer/theatre/Theatre.h"
#include "data/DataError.h"
#include "tools/packer/theatre/Scenery.h"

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
                                         "picture extra box 0 0 10 10 ffffff\n"
                                         "picture sand box 0 0 10 10 ffff00\n"
                                         "panel beach\n\tsand\n"
                                         "panel border\n\tsand\n"
                                         "panel glass-pane\n\tsand alpha 0\n"
                                         "picture portal sand\n"
                                         "figure boy\n\tpart body crab\n"
                                         "\tmark hand on body 20 -10\n\trest body 0 -50 0\n"
                                         "\tmove walk 2 loops\n\t\t1 body 0 -50 0\n";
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

    // The symbols that a part of the level's scene is made of.
    std::string partsOf(const std::string& name, const std::string& scenery) {
        const Scene scene = Scene::read(DataNode::read(scenery, "scene"), "beach");
        Art art(folder / "set.json", {folder / "art"});
        PackageContent package;
        Scenery(scene, art, package).build();
        std::string symbols;
        for (const auto& [each, definition] : package.definitions)
            if (each == name)
                for (const Part& part :
                     std::get<std::shared_ptr<const Timeline>>(definition)->parts)
                    symbols += part.symbol + " ";
        return symbols;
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

TEST_F(TheatreTest, WhoIsPutSomewhereWalksOnFromThere) {
    const Timeline clip = play("11_21", "\t5 crab at 700, crab to 900 in 10\n");
    EXPECT_NEAR(pose(clip, "crab", 5).x, 720, 1);
    EXPECT_NEAR(pose(clip, "crab", 14).x, 900, 1);
}

TEST_F(TheatreTest, WhatSomebodyHoldsStaysBehindWhenHeLeaves) {
    const Timeline clip = play("11_21", "\t1 boy at 500, crab by boy hand\n"
                                        "\t10 boy leave 600\n");
    EXPECT_EQ(pose(clip, "crab", 5).y, 1100 - 60);
    EXPECT_EQ(pose(clip, "crab", 30).y, 1100);
    const auto boy = std::ranges::find(clip.parts, "boy", &Part::name);
    EXPECT_LT(boy->to, 30);
}

TEST_F(TheatreTest, MistakesInDirectionsAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"\t1 crab by boy tail\n", "expected whose side to keep to"},
        {"\t1 boy at 500, crab by boy tail\n", "expected a mark of boy instead of tail"},
        {"\t1 crab at nowhere\n", "expected a place instead of \"nowhere\""},
        {"\t1 crab sings\n", "expected a verb or a move of crab"},
        {"\t11_21 +1\n", "expected clips that aren't told each other in a circle"},
    };
    for (const auto& [directions, message] : cases) {
        try {
            play("11_21", directions);
            ADD_FAILURE() << "no mistake found in: " << directions;
        } catch (const DataError& error) {
            EXPECT_EQ(error.what(), std::string("scene:9: ") + message);
        }
    }
}

TEST_F(TheatreTest, WhatBelongsToNoSlideIsSeenThroughThem) {
    const std::string slides = "slide\n\tbackdrop beach\n\toption\n"
                               "slide\n\tbackdrop beach\n\toption\n";
    const std::string option = "beach/slide_2/opt_1";
    EXPECT_TRUE(partsOf(option, slides).starts_with("beach/1138 "));
    EXPECT_TRUE(partsOf(option, slides + "state\n\tcrab 0 900\n").starts_with("glass-pane/1138 "));
    EXPECT_EQ(partsOf("beach/bg", slides + "state\n\tcrab 0 900\n"),
              "beach/2290 beach/1138 beach/1138 ");
}
