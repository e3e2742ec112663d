/*
 * Checks what directions written for a clip make of it. A test hands a key and some directions to
 * play(), which puts them into the text of a small beach, lets Theatre add the clip to an empty
 * package and gives back its timeline. The test then looks up a part by its name and a frame, and
 * compares its pose, its symbol or its place among the parts. Further symbols of the clip stay in
 * the package until the next play(). Other tests ask for the faults of a clip, for the message of
 * a mistake, or for the parts that Scenery builds.
 */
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
    // The folder carries the process id, so that test programs running side by side don't write
    // over each other's art.
    TheatreTest()
        : folder(fs::temp_directory_path() / ("theatre-" + std::to_string(getpid()))) {
        fs::create_directories(folder);
        // Both streams are temporaries that close at the end of their statement, so the files are
        // complete before an Art reads them.
        std::ofstream(folder / "set.json") << R"({"icons": {}})";
        // The tests count on these numbers. The boy's hand is 20 to the side and 50 + 10 = 60
        // above his feet while he rests. The moves of a figure follow one another in its timeline:
        // his walk has frames 1 and 2, his run 3 and 4. The head shows normal in frame 1 and sad
        // in frame 2.
        std::ofstream(folder / "art") << "picture crab box 0 0 40 20 ff0000\n"
                                         "picture extra box 0 0 10 10 ffffff\n"
                                         "picture sand box 0 0 10 10 ffff00\n"
                                         "panel beach\n\tsand\n"
                                         "panel border\n\tsand\n"
                                         "panel glass-pane\n\tsand alpha 0\n"
                                         "picture portal box 0 0 340 540 7c4dff\n"
                                         "picture round-balloon circle 0 0 112 ffffff\n"
                                         "picture balloon-tail box 0 160 10 160 ffffff\n"
                                         "picture face/crying crab\n"
                                         "clip head\n\tframe normal crab\n\tframe sad sand\n"
                                         "clip shade\n\tframe dark sand\n\tframe none\n"
                                         "figure girl\n\tpart shadow shade\n\tpart head head\n"
                                         "\tmove stand 2 loops\n\t\t1 head 0 -50 0\n"
                                         "\tmove climb 2 loops\n\t\t1 shadow show none\n"
                                         "\tmove land 2\n\t\t1 head 0 -40 0\n"
                                         "picture torch\n\tcrab\n\tmark grip -15 -5\n"
                                         "clip gate\n\tframe shut crab\n\tframe open sand\n"
                                         "\tmark knob 10 -70\n"
                                         "figure boy\n\tpart shadow sand\n\tpart body crab\n"
                                         "\tmark hand on body 20 -10\n\trest body 0 -50 0\n"
                                         "\tmove walk 2 loops\n\t\t1 body 0 -50 0\n"
                                         "\tmove run 2 loops\n\t\t1 body 0 -60 0\n"
                                         "\tmove hang 2 loops\n\t\t1 body 0 -150 0\n"
                                         "\tmove touch 3\n\t\t1 body 0 0 0\n\t\t3 body 0 -120 0\n";
    }

    ~TheatreTest() override { fs::remove_all(folder); }

    // The beach after these directions, with one clip of 30 frames. A bell rings twice in it.
    struct Beach {
        Beach(const fs::path& folder, const std::string& key, const std::string& directions)
            : scene(Scene::read(DataNode::read("slide\n\toption\n\t\tcrab 100 1100\n"
                                               "slide\n\toption\n\t\textra extra 300 900\n"
                                               "stage still\nclip " +
                                                   key + "\n" + directions,
                                               "scene"),
                                "beach"))
            , art(folder / "set.json", {folder / "art"})
            , clips{{key, 30, {ring(10), ring(20)}, {{"rewind", 10}}, {{"extra", 1, 30}}}} {}

        static Cue ring(int frame) { return {frame, {{"playFX", {"bell"}}}}; }

        // Members are initialized in the order they are declared in, and the theatre is made from
        // the four above it, so it has to stay last.
        const Scene scene;
        Art art;
        const std::vector<ClipSheet> clips;
        const DataNode gestures = DataNode::read("", "gestures");
        const Theatre theatre{scene, clips, gestures, art};
    };

    // The clip's own timeline is the last definition that addClip makes, after the symbols it
    // needs. It is returned as a copy and outlives the next play(), which empties the package.
    Timeline play(const std::string& key, const std::string& directions) {
        const Beach beach(folder, key, directions);
        played = {};
        beach.theatre.addClip(played, beach.clips[0]);
        return timelineOf(played.definitions.back().first);
    }

    // Of a symbol that came with the last clip played.
    const Timeline& timelineOf(const std::string& symbol) const {
        // The symbol has to be one that the last play() defined. The reference holds until the
        // next play().
        const auto found = std::ranges::find(played.definitions, symbol,
                                             [](const auto& each) { return each.first; });
        return *std::get<std::shared_ptr<const Timeline>>(found->second);
    }

    // The symbols that a part of the level's scene is made of.
    std::string partsOf(const std::string& name, const std::string& scenery) {
        // The symbols come in the order of the parts, each with a space behind it; the result is
        // empty when nothing has that name.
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

    // By its name or, without one, by its symbol; the end of the parts when it isn't there.
    static auto partIn(const Timeline& clip, const std::string& name, int frame) {
        // Both ends of a part's range belong to it. The iterator points into the given clip, so
        // the clip has to outlive it, and two from the same clip can be compared to see which part
        // comes later.
        return std::ranges::find_if(clip.parts, [&](const Part& part) {
            return (part.name.empty() ? part.symbol : part.name) == name && frame >= part.from &&
                   frame <= part.to;
        });
    }

    // A part that isn't there gives a default Pose instead of a crash, so a test for absence has
    // to use partIn.
    static Pose pose(const Timeline& clip, const std::string& name, int frame) {
        const auto part = partIn(clip, name, frame);
        return part == clip.parts.end() ? Pose{} : part->poseAt(frame);
    }

    const fs::path folder;
    PackageContent played;
};

} // namespace

TEST_F(TheatreTest, ASmallFigureRunsWhereALargeOneWalks) {
    const auto shows = [&](const std::string& size) {
        // Both boys cover 200 in 20 frames, but for one of half the size that is twice as far by
        // his own measure.
        const std::string way = "\t1 boy at 100 1100, boy size " + size + ", +1 boy to 300 in 20\n";
        return pose(play("11_21", way), "boy", 10).shows;
    };
    constexpr int lastOfWalk = 2;
    EXPECT_LE(shows("1"), lastOfWalk);
    EXPECT_GT(shows("0.5"), lastOfWalk);
}

TEST_F(TheatreTest, WhoIsToldTwiceToEnterComesThroughOnePortal) {
    const Timeline once = play("11_21", "\t20 boy enter 500 1100\n");
    const Timeline twice = play("11_21", "\t20 boy enter 500 1100, boy enter\n");
    // A second portal would be one more part, and starting over would change how far he has grown
    // by frame 22.
    EXPECT_EQ(twice.parts.size(), once.parts.size());
    EXPECT_EQ(pose(twice, "boy", 22).scaleY, pose(once, "boy", 22).scaleY);
}

TEST_F(TheatreTest, WhoFollowsAnotherThroughAPortalFindsItStillOpen) {
    const Timeline clip = play("11_21", "\t1 boy enter 500 1100\n\t28 girl enter 520 1100\n");
    // The girl enters 20 away from where the boy came 27 frames earlier. She uses his portal,
    // which has to be at its full width in frame 30 instead of closing.
    EXPECT_EQ(std::ranges::count(clip.parts, "portal", &Part::symbol), 1);
    EXPECT_EQ(pose(clip, "portal", 30).scaleX, 1);
}

TEST_F(TheatreTest, AFaceAgreesWithItsBubbleAndWithWhatIsFelt) {
    const Timeline clip = play("11_21", "\t1 girl at 500\n\t5 girl says crying in 10\n"
                                        "\t10 girl climb\n\t25 girl feels crying\n");
    constexpr int normal = 1, sad = 2;
    for (const auto& [frame, face] :
         {std::pair{4, normal}, {5, sad}, {15, sad}, {16, normal}, {30, sad}}) {
        // Two steps down: the pose in the clip tells which frame of the girl's own timeline is
        // shown, and the head's pose in that frame tells the face. The bubble of frame 5 keeps her
        // sad up to frame 15, and what she feels takes over from 25.
        const Timeline& girl = timelineOf(partIn(clip, "girl", frame)->symbol);
        const Pose head = pose(girl, "head", pose(clip, "girl", frame).shows);
        EXPECT_EQ(head.shows, face) << frame;
        EXPECT_EQ(head.y, frame < 10 ? -50 : 0) << frame; // as her move has it
    }
}

TEST_F(TheatreTest, NobodyStandsBetweenTwoMovesOffTheGround) {
    const auto climbsOn = [&](const std::string& then) {
        const Timeline clip =
            play("11_21", "\t1 girl at 500 1100, +1 girl to 500 800 in 5\n\t" + then + "\n");
        // The way up takes frames 2 to 6, so frame 6 still climbs. If frame 15 shows the same, she
        // has held on in the air until her next climb; a landing or another move in between has to
        // end that.
        return pose(clip, "girl", 15).shows == pose(clip, "girl", 6).shows;
    };
    EXPECT_TRUE(climbsOn("20 girl climb"));
    EXPECT_FALSE(climbsOn("8 girl land, +12 girl climb"));
    EXPECT_FALSE(climbsOn("20 girl hop"));
}

TEST_F(TheatreTest, ABubbleGoesWhenItsSpeakerGoes) {
    for (const std::string going : {"vanish in 15", "glides 500 3000 in 15"}) {
        // The boy needs until frame 24 to be gone, but his bubble must have left by frame 14. The
        // second way takes him down to 3000, off the stage.
        const Timeline clip =
            play("11_21", "\t1 boy at 500, boy says gate\n\t10 boy " + going + "\n");
        EXPECT_NE(partIn(clip, "round-balloon", 8), clip.parts.end()) << going;
        EXPECT_EQ(partIn(clip, "round-balloon", 14), clip.parts.end()) << going;
    }
}

TEST_F(TheatreTest, TheExtraLiesWhereThePlayerHasSeenIt) {
    // The extra is at 300 in slide 2. The key 11_21 puts that slide into the second slot, which
    // begins at 1136, and 21_11 puts it into the first.
    EXPECT_EQ(pose(play("11_21", ""), "extra", 1).x, 1136 + 300);
    EXPECT_EQ(pose(play("21_11", ""), "extra", 1).x, 300);
}

TEST_F(TheatreTest, OfSeveralWithOneNameTheNearestOnTheSameFloorIsMeant) {
    // In frame 5, the crabs at 500 1100 and 900 700 are both 400 away from the boy, so the floor
    // decides for 500, and he goes to 550. Once that one has vanished, the scene's own crab at 100
    // is the one left on his floor, which gives 150.
    const Timeline clip = play("11_21", "\t1 boy at 900 1100, crab is crab, crab at 500 1100\n"
                                        "\t\tcrab is crab, crab at 900 700\n"
                                        "\t5 boy at boy:crab+50\n"
                                        "\t10 boy:crab vanish\n"
                                        "\t15 boy at boy:crab+50\n");
    EXPECT_EQ(pose(clip, "boy", 5).x, 550);
    EXPECT_EQ(pose(clip, "boy", 15).x, 150);
}

TEST_F(TheatreTest, WhoIsLikeAnotherGoesTheSameWay) {
    // A glide of 10 frames from frame 11 has done half its way in frame 15, as its first frame
    // already moves. The twin is 500 above the crab until it is alone, and then stays at 200. The
    // last glide gets 5 of its 60 frames: 200 + 300 * 5 / 60 = 225.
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

TEST_F(TheatreTest, WhoPassesMarksKeepsHisPaceRoundTheCorners) {
    // The way is 300 to the sand and 100 up to the portal, so 8 frames make 50 each, whatever the
    // leg. The corner is reached in frame 16, the end in 18, and the crab stays there.
    const Timeline clip = play("11_21", "\t1 sand at 400 1100\n\t1 portal at 400 1000\n"
                                        "\t11 crab passes sand portal in 8\n");
    EXPECT_NEAR(pose(clip, "crab", 12).x, 200, 1);
    EXPECT_NEAR(pose(clip, "crab", 16).x, 400, 1);
    EXPECT_NEAR(pose(clip, "crab", 16).y, 1100, 1);
    EXPECT_NEAR(pose(clip, "crab", 17).y, 1050, 1);
    EXPECT_NEAR(pose(clip, "crab", 30).y, 1000, 1);
}

TEST_F(TheatreTest, ATraceLiesEvenlyAlongTheWayAndStays) {
    const Timeline clip = play("11_21", "\t2 crab traces sand, crab glides 260 in 2\n"
                                        "\t5 crab vanish\n\t9 crab at 900\n");
    // The glide goes from 100 to 260 in two frames, but the marks lie 50 apart and not one per
    // frame. The jump to 900 leaves none, as the crab had vanished before. Those that last until
    // frame 30 are the ones that stay.
    std::vector<int> places;
    for (const Part& part : clip.parts)
        if (part.symbol == "sand" && part.to == 30)
            places.push_back(std::lround(part.poseAt(30).x));
    EXPECT_EQ(places, (std::vector{150, 200, 250})); // and none where it wasn't seen to go
}

TEST_F(TheatreTest, ATraceCanFadeFromItsOldestEnd) {
    const Timeline clip = play("11_21", "\t2 crab traces sand in 6, crab glides 260 in 2\n");
    std::vector<int> ends;
    for (const Part& part : clip.parts)
        if (part.symbol == "sand") ends.push_back(part.to);
    // A mark is seen for 6 frames from the one it was laid in: the first in frame 2, when the crab
    // is at 180, and the other two in frame 3.
    EXPECT_EQ(ends, (std::vector{7, 8, 8}));
}

TEST_F(TheatreTest, WhateverStandsInASlotCanBeDirected) {
    // With 21_11 the crab's slide is in the second slot, so slot2 has to mean the same crab there.
    EXPECT_EQ(pose(play("11_21", "\t5 slot1 at 700 1000\n"), "crab", 5).x, 700);
    EXPECT_EQ(pose(play("21_11", "\t5 slot2 at 700 1000\n"), "crab", 5).x, 700);
}

TEST_F(TheatreTest, WhoIsPutSomewhereWalksOnFromThere) {
    const Timeline clip = play("11_21", "\t5 crab at 700, crab to 900 in 10\n");
    // The walk begins in the frame of the jump, with a tenth of the 200 already done. Had it begun
    // at the old place, 100, the crab would be at 180.
    EXPECT_NEAR(pose(clip, "crab", 5).x, 720, 1);
    EXPECT_NEAR(pose(clip, "crab", 14).x, 900, 1);
}

TEST_F(TheatreTest, WhatSomebodyHoldsStaysBehindWhenHeLeaves) {
    const Timeline clip = play("11_21", "\t1 boy at 500, crab by boy hand\n"
                                        "\t10 boy leave 600\n");
    // In the hand, the crab is 60 above the boy's feet. When he has gone it lies on the ground,
    // and his own part ends before the clip does.
    EXPECT_EQ(pose(clip, "crab", 5).y, 1100 - 60);
    EXPECT_EQ(pose(clip, "crab", 30).y, 1100);
    const auto boy = std::ranges::find(clip.parts, "boy", &Part::name);
    EXPECT_LT(boy->to, 30);
}

TEST_F(TheatreTest, WhatSomebodyWearsDwindlesWithHimInThePortal) {
    // Without a mark after "by boy", the crab is worn and not held, so it shrinks and fades as he
    // does instead of staying behind.
    const Timeline clip = play("11_21", "\t1 boy at 500, crab by boy\n\t10 boy leave 600\n");
    EXPECT_LT(pose(clip, "crab", 18).scaleY, 0.5);
    EXPECT_NEAR(pose(clip, "crab", 18).alpha, pose(clip, "boy", 18).alpha, 0.01);
}

TEST_F(TheatreTest, DirectionsPutRolesWhereTheySay) {
    // Marks are joined to marks: the torch's grip, at -15 -5, comes to the hand at 520 1040, so
    // the torch is at 535 1045, or at 465 when the boy looks left. Hanging from the knob at 810
    // 430, his hand is 20 to the side and 160 up, which puts him at 790 590.
    const struct {
        const char *directions, *role;
        // Late enough for both bells. The glide that starts 4 frames before the second, in frame
        // 16, has done 10 of its 20 frames by then, and the routine called by each bell has pushed
        // the crab by 100 twice.
        Point place; // in frame 25
    } cases[] = {
        {"1 gate at 800, crab at gate.knob+5", "crab", {815, 1030}},
        {"1 gate at 800 600, crab at gate-80 gate+20", "crab", {720, 620}},
        {"1 boy at 1500, gate at boy:previous", "gate", {100, 1100}},
        {"1 boy at 500, torch by boy hand", "torch", {535, 1045}},
        {"1 boy at 500, boy looks left, torch by boy hand", "torch", {465, 1045}},
        {"1 gate at 800 500, boy hangs gate knob", "boy", {790, 590}},
        {"1 gate at 800, boy at 100, +20 boy touches gate.knob", "boy", {790, 1100}},
        {"1 boy at 500, crab by boy, +5 boy becomes gate, +9 gate at 1, +9 boy at 700",
         "crab",
         {700, 1100}},
        {"bell:2 -4 crab glides 200 in 20", "crab", {150, 1100}},
        {"bell do push crab\nroutine push IT\n\t+2 IT at IT+100", "crab", {300, 1100}},
        {"1 gate at 800, boy at 100\n\tbell if gate shut, gate shows open, +1 boy at boy+1\n"
         "\t\tunless crab, boy at 0\n\t\tif crab near boy, boy at boy+10",
         "boy",
         {111, 1100}},
    };
    // In the case with conditions, the first bell finds the gate shut and opens it, so the second
    // changes nothing: 100 + 1 + 10 = 111.
    for (const auto& [directions, role, place] : cases) {
        const Pose found = pose(play("11_21", "\t" + std::string(directions) + "\n"), role, 25);
        EXPECT_NEAR(found.x, place.x, 0.8) << directions;
        EXPECT_NEAR(found.y, place.y, 0.8) << directions;
    }
}

TEST_F(TheatreTest, AShadowStaysOnTheGround) {
    const Timeline clip = play("11_21", "\t1 boy at 500, boy hop\n\t15 boy flies 900 in 10\n");
    // The shadow is a part of the clip and not of the boy's symbol, so it can stay at 1100 while
    // he is in the air. During the flight, frames 15 to 24, there is none, and afterwards it is
    // where he has landed.
    EXPECT_LT(pose(clip, "boy", 6).y, 1020);
    EXPECT_EQ(pose(clip, "sand", 6).y, 1100);
    EXPECT_EQ(partIn(clip, "sand", 20), clip.parts.end());
    EXPECT_EQ(pose(clip, "sand", 26).x, 900);
    EXPECT_EQ(partIn(clip, "boy", 1)->symbol, "beach/stand-in/boy");
}

TEST_F(TheatreTest, WhoPassesBehindAThingIsBehindItFromThenOn) {
    const Timeline clip = play("11_21", "\t1 boy at 500\n\t10 boy behind crab\n");
    // Later parts are drawn over earlier ones, so the place in the list tells who is in front.
    EXPECT_GT(partIn(clip, "boy", 9), partIn(clip, "crab", 9));
    EXPECT_LT(partIn(clip, "boy", 10), partIn(clip, "crab", 10));
}

TEST_F(TheatreTest, ABubbleKeepsClearOfWhatActsAndOfTheButtons) {
    const auto bubble = [&](const std::string& directions) {
        return pose(play("11_21", "\t1 " + directions + ", boy says gate\n"), "round-balloon", 15);
    };
    EXPECT_GT(bubble("boy at 900").x, 900);
    // The portal is 340 wide, so its left edge is at 1100 - 170 = 930, and a bubble with a radius
    // of 112 has to end before it.
    EXPECT_LT(bubble("boy at 900, portal at 1100, portal shake").x, 930 - 112);
    const Pose cornered = bubble("boy at 2150 380");
    // Clear of the buttons in the upper right corner means far enough to the left of them or far
    // enough below; either will do.
    EXPECT_TRUE(cornered.x < 2046 - 112 || cornered.y > 211 + 112);
}

TEST_F(TheatreTest, NoPortalOrBubbleIsLeftWhereTheTapeComesToRest) {
    // The tape rests at the rewind label in frame 10. Left to itself, the bubble would last until
    // about frame 12, so both have to be cut short.
    const Timeline intro = play("intro", "\t3 boy enter 500, boy says gate in 10\n");
    for (const char* symbol : {"portal", "round-balloon"}) {
        EXPECT_NE(partIn(intro, symbol, 5), intro.parts.end()) << symbol;
        EXPECT_EQ(partIn(intro, symbol, 10), intro.parts.end()) << symbol;
    }
}

TEST_F(TheatreTest, TellsWhatAPlayerWouldMiss) {
    using Faults = std::set<std::string>;
    // Portals 200 apart overlap, as each is 340 wide, while one 50 away is simply used again. In
    // the intro, frame 10 is what counts: after +9 the crab is back at 100 in time, after +10 it
    // is a frame late.
    const std::tuple<const char*, const char*, Faults> cases[] = {
        {"11_21", "1 hero is boy, hero at 2140 1200", {"the hero under a button"}},
        {"11_21", "1 hero is boy, hero at 2140 1200, +10 hero at 900", {}},
        {"11_21", "1 portal at 2250 900", {"a portal off the stage"}},
        {"11_21", "1 portal at 900, +9 boy enter 1100", {"two portals in each other"}},
        {"11_21", "1 portal at 900, +9 boy enter 950", {}},
        {"intro", "1 crab at 700, +9 crab at 100", {}},
        {"intro", "1 crab at 700, +10 crab at 100", {"crab jumps when the tape stops"}},
    };
    for (const auto& [key, directions, faults] : cases) {
        const Beach beach(folder, key, "\t" + std::string(directions) + "\n");
        EXPECT_EQ(beach.theatre.faultsOf(beach.clips[0]), faults) << directions;
    }
}

TEST_F(TheatreTest, MistakesInDirectionsAreNamedWithTheirLine) {
    const std::pair<const char*, const char*> cases[] = {
        {"\t1 crab by boy tail\n", "expected whose side to keep to"},
        {"\t1 boy at 500, crab by boy tail\n", "expected a mark of boy instead of tail"},
        {"\t1 crab at nowhere\n", "expected a place instead of \"nowhere\""},
        {"\t1 crab sings\n", "expected a verb or a move of crab"},
        {"\t1 boy by crab, crab by boy\n",
         "expected roles that don't keep to each other in a circle"},
        {"\t1 girl feels crab\n", "expected a face"},
        {"\t1 do magic\n", "expected a routine instead of magic"},
        {"\t11_21 +1\n", "expected clips that aren't told each other in a circle"},
    };
    for (const auto& [directions, message] : cases) {
        try {
            play("11_21", directions);
            // This doesn't throw, so the loop goes on and the remaining mistakes are still tried.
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
    // A state outside the slides belongs to none of them. Without one, an option begins with its
    // backdrop; with one, a clear pane takes that place, and the backdrops of both slides move to
    // the common background, where they can't cover the crab.
    EXPECT_TRUE(partsOf(option, slides).starts_with("beach/1138 "));
    EXPECT_TRUE(partsOf(option, slides + "state\n\tcrab 0 900\n").starts_with("glass-pane/1138 "));
    EXPECT_EQ(partsOf("beach/bg", slides + "state\n\tcrab 0 900\n"),
              "beach/2290 beach/1138 beach/1138 ");
}
