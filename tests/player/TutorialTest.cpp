/*
 * Checks by touch when a level's hints appear, step aside and stay away. Hints are clips named by
 * Tut_, the codename and a step, and stand on the stage as tut_1 and tut_2 while the slides can be
 * arranged. The tests drag slides towards or away from the right arrangement, play it, and wait
 * until arranging is possible again before they look at the hints once more.
 */
#include "PlayedLevel.h"

using TutorialTest = PlayedLevel;

namespace {

const Timeline hint{.frames = 30, .parts = {{"", "dot", 1, 30, {{}}}}};
const Command goOn{"goOn", {}};

} // namespace

TEST_F(TutorialTest, ChoosingAnOption) {
    startArranging({"village",
                    {2},
                    {{"intro", outcome(9)},
                     {"11", outcome(60)},
                     {"12", outcome(90, {goOn})},
                     {"Tut_village_1", hint},
                     {"Tut_village_2", hint}}});
    const Point slide{200, 900};
    EXPECT_TRUE(shows("tut_1"));
    // The pointer works in pixels of the stage, whereas tap and drag take units of the content.
    // Press and release are sent apart here to look at the hint in between.
    const Point pixel = shell.container->toScreen() * slide;
    stage.pointer(PointerAction::Press, pixel.x, pixel.y);
    EXPECT_FALSE(shows("tut_1")) << "it doesn't stand in the way of the hand";
    stage.pointer(PointerAction::Release, pixel.x, pixel.y);
    EXPECT_TRUE(shows("tut_1"));

    tap("ButtonPlay");
    EXPECT_FALSE(shows("tut_1"));
    ASSERT_TRUE(untilArranging());
    EXPECT_TRUE(shows("tut_1"));

    // A drag upwards turns option 1 to option 2, the one that wins, so the lesson goes on to the
    // play button. Dragging down undoes it and brings the first hint back.
    drag(slide, {0, -300});
    EXPECT_FALSE(shows("tut_1"));
    EXPECT_EQ(centreOf("tut_2").x, centreOf("ButtonPlay").x);
    drag(slide, {0, 300});
    EXPECT_TRUE(shows("tut_1") && !shows("tut_2"));
    drag(slide, {0, -300});
    tap("ButtonPlay");
    frames(20);
    EXPECT_FALSE(shows("tut_2"));
    tap("ButtonRewind");
    ASSERT_TRUE(untilArranging());
    EXPECT_TRUE(shows("tut_2")) << "who takes a play back is shown it once more";
    tap("ButtonPlay");
    seconds(4);
    EXPECT_EQ(diary, "won:0,0 ");
    EXPECT_FALSE(shows("tut_1") || shows("tut_2"));
}

// The clip 12 leads to the second play through goOn with a 2, and clips of that play have 2_
// before their arrangement. The hints belong to the second play only.
TEST_F(TutorialTest, ChoosingAgainInTheSecondPlay) {
    startArranging({"bridge",
                    {2},
                    {{"intro", outcome(9)},
                     {"12", outcome(9, {{"goOn", {2}}})},
                     {"2_12", outcome(9)},
                     {"Tut_bridge_1", hint},
                     {"Tut_bridge_2", hint}},
                    2});
    EXPECT_FALSE(shows("tut_1"));
    const Point slide{200, 900};
    drag(slide, {0, -300});
    EXPECT_FALSE(shows("tut_1"));
    tap("ButtonPlay");
    ASSERT_TRUE(untilArranging());
    EXPECT_TRUE(shows("tut_1"));
    drag(slide, {0, 300});
    EXPECT_TRUE(shows("tut_2"));
    // With two options this turns back to option 2, so the play is 2_12, which has no goOn.
    drag(slide, {0, 300});
    tap("ButtonPlay"); // fails
    ASSERT_TRUE(untilArranging());
    tap(slide);
    EXPECT_FALSE(shows("tut_1") || shows("tut_2")) << "this is the first play again";
}

TEST_F(TutorialTest, SwappingSlides) {
    startArranging({"house",
                    {1, 1},
                    {{"intro", outcome(9)}, {"21_11", outcome(60)}, {"Tut_house_1", hint}},
                    1,
                    0,
                    false});
    const Point left{200, 600}, right{600, 600};
    EXPECT_TRUE(shows("tut_1"));
    drag(right, {-400, 0}); // which pushes slide 1 aside
    EXPECT_FALSE(shows("tut_1"));
    // Slide 2 is now on the left, so this restores the order 1 2 and the hint returns. The same
    // drag again makes it 2 1, the arrangement of the clip 21_11.
    drag(left, {400, 0});
    EXPECT_TRUE(shows("tut_1"));
    drag(left, {400, 0});
    tap("ButtonPlay");
    ASSERT_TRUE(playingClip());
    ASSERT_TRUE(untilArranging());
    EXPECT_FALSE(shows("tut_1")) << "what was learnt isn't taught again";
}

TEST_F(TutorialTest, AHintLoopsUntilAPauseHoldsItAndARetryBeginsTheLessonAnew) {
    startArranging({"village", {2}, {{"intro", outcome(9)}, {"Tut_village_1", hint}}});
    for (int round = 0; round < 2; ++round) {
        // The hint has 30 frames, so passing 25 and then being below 5 means that it began again;
        // two rounds show that it keeps looping.
        ASSERT_TRUE(frameUntil([&] { return frameOf("tut_1") > 25; }));
        ASSERT_TRUE(frameUntil([&] { return frameOf("tut_1") < 5; }));
    }
    // Takes the hint away from its start, so that a pause which set it back would be noticed.
    frames(10);
    const int frame = frameOf("tut_1");
    EXPECT_GT(frame, 1);
    pressBack();
    seconds(0.3);
    EXPECT_EQ(frameOf("tut_1"), frame);
    tap("b_resume");
    frames(4);
    EXPECT_GT(frameOf("tut_1"), frame);

    seconds(1);
    pressBack();
    tap("b_retry");
    EXPECT_FALSE(shows("tut_1"));
    ASSERT_TRUE(untilArranging());
    EXPECT_TRUE(shows("tut_1"));
}
