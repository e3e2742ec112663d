/*
 * Tests how a Clip runs through its Timeline: the order of its events and cues, jumps between
 * frames, the parts shown in a frame, and the classes that clips are made from. The fixture's
 * stage knows a command "note" that writes its word into the diary, so the order of the diary is
 * the order in which things happened. Time passes only when a test calls `frames` or moves the
 * clip itself.
 */
#include "stage/Stage.h"

#include <gtest/gtest.h>

namespace {

// A stage on which every event of the clips is written down, one word each.
struct ClipTest : testing::Test {
    Stage stage{1280, 720};
    std::string diary;

    ClipTest() {
        stage.classes.commands["note"] = [this](Clip&, const std::vector<Value>& arguments) {
            diary += *arguments.at(0).text() + " ";
        };
        stage.classes.define("dot", Image::plain({}, {0, 0, 10, 10}));
    }

    static Cue note(int frame, const char* word) { return {frame, {{"note", {word}}}}; }

    std::shared_ptr<Clip> clip(Timeline timeline) {
        return std::make_shared<Clip>(std::make_shared<Timeline>(std::move(timeline)),
                                      stage.classes);
    }

    // Steps of a thirtieth of a second, each counted from the stage's own time, so that a playing
    // clip goes on by one frame per step.
    void frames(int count) {
        for (; count > 0; --count) stage.frame(stage.now() + 1. / 30);
    }
};

} // namespace

TEST_F(ClipTest, EntersAFrameThenRunsItsCueThenLeavesIt) {
    const auto clip = this->clip({.frames = 3, .cues = {note(1, "one"), note(2, "two")}});
    const Listener entered = clip->frameEntered.listen(
        [&] { diary += "in" + std::to_string(clip->currentFrame()) + " "; });
    const Listener left = clip->frameLeft.listen([&] { diary += "out "; });
    stage.root().add(clip);
    EXPECT_EQ(diary, "");
    frames(4);
    // Adding the clip has run nothing yet. The fourth step goes from frame 3 back to frame 1,
    // whose cue runs again.
    EXPECT_EQ(diary, "in1 one out in2 two out in3 out in1 one out ");
}

TEST_F(ClipTest, StopsWhereItsCueSaysAndRunsTheCueOfAFrameThatItIsMovedTo) {
    const auto clip = this->clip(
        {.frames = 5, .cues = {{2, {{"stop", {}}, {"note", {"stopped"}}}}, note(4, "four")}});
    stage.root().add(clip);
    frames(5);
    EXPECT_EQ(clip->currentFrame(), 2);
    clip->gotoAndStop(4);
    // Moving to the frame where it already stands doesn't run the cue again, so "four" is written
    // once.
    clip->gotoAndStop(4);
    // A frame past the end becomes the last one, here 5.
    clip->gotoAndPlay(9);
    EXPECT_EQ(clip->currentFrame(), 5);
    // Runs the cue of frame 2 without going there. Its "stop" halts the clip, which is why two
    // more steps leave it in frame 5.
    clip->runCue(2);
    frames(2);
    EXPECT_EQ(diary, "stopped four stopped ");
    EXPECT_EQ(clip->currentFrame(), 5);
}

TEST_F(ClipTest, ShowsInAFrameTheSameHoweverItGotThere) {
    stage.classes.define("turning", std::make_shared<Timeline>(Timeline{.frames = 9}));
    const auto clip = this->clip(
        {.frames = 30,
         .parts = {{"low", "dot", 1, 30, {{1, 0, 0}}},
                   {"late", "turning", 10, 20, {{10, 0, 0}, {.frame = 20, .x = 100, .shows = 5}}},
                   {"top", "dot", 1, 30, {{1, 0, 0}}}}});
    stage.root().add(clip);
    EXPECT_FALSE(clip->child("late"));
    clip->gotoAndStop(15);
    ASSERT_TRUE(clip->child("late"));
    // Frame 15 is halfway between the poses in 10 and 20, so x is halfway from 0 to 100.
    EXPECT_DOUBLE_EQ(clip->child("late")->x, 50);
    // Between "low" and "top", in the order of the parts, though it came later than both.
    EXPECT_EQ(clip->placeOf(*clip->child("late")), 1u);
    clip->gotoAndStop(20);
    EXPECT_EQ(clip->child<Clip>("late")->currentFrame(), 5);

    clip->child("late")->visible = false;
    clip->gotoAndStop(25);
    EXPECT_FALSE(clip->child("late"));
    // The part comes back after it was gone in frame 25: its place follows the poses again, but
    // `visible` is left as it was.
    clip->gotoAndStop(15);
    EXPECT_DOUBLE_EQ(clip->child("late")->x, 50);
    EXPECT_FALSE(clip->child("late")->visible) << "what the game has hidden stays hidden";
}

TEST_F(ClipTest, LeavesAPartAloneThatSomebodyTookAway) {
    const auto clip = this->clip({.frames = 4, .parts = {{"slide", "dot", 1, 4, {{1, 0, 0}}}}});
    Node elsewhere;
    // Adding the child to another node takes it out of the clip, though its part lasts through
    // frame 4.
    elsewhere.add(clip->child("slide"));
    clip->gotoAndStop(3);
    EXPECT_TRUE(clip->children().empty());
}

TEST_F(ClipTest, AClipThatHoldsItselfHoldsNothingInItsPlace) {
    // The definition names itself three times; unless the nesting stopped, making one clip would
    // never end.
    const Part itself{"inner", "loop", 1, 1, {{}}};
    stage.classes.define("loop",
                         std::make_shared<Timeline>(Timeline{.parts = {itself, itself, itself}}));
    const auto loop = stage.classes.makeClip("loop");
    ASSERT_TRUE(loop);
    EXPECT_TRUE(loop->child("inner")->children().empty());
}

TEST_F(ClipTest, TheFirstDefinitionServesUntilItsPackageGoes) {
    const auto defining = [](int frames) {
        return PackageContent{"",
                              {{"Anm_x", std::make_shared<Timeline>(Timeline{.frames = frames})}}};
    };
    // Held by a pointer so that it can go while the second package stays. The second definition of
    // the name waits behind the first and then takes over.
    auto first = std::make_unique<Package>(defining(1), stage.classes);
    const Package second(defining(2), stage.classes);
    EXPECT_EQ(stage.classes.makeClip("Anm_x")->totalFrames(), 1);
    first.reset();
    EXPECT_EQ(stage.classes.makeClip("Anm_x")->totalFrames(), 2);
    EXPECT_FALSE(stage.classes.make("Anm_y"));
}
