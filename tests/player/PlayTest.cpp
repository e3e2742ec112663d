/*
 * Checks the course of a level from its intro through the arranging of slides to the verdict on
 * the clip that they spell. The tests describe a small level, whose clips end in a goOn, an end or
 * neither, then drag slides, tap buttons and let frames run. A clip that ends with neither has
 * failed: it is wound back and the slides can be arranged again. The diary tells what was won,
 * saved or heard, and the frames of named clips tell what the player sees.
 */
#include "PlayedLevel.h"

#include "game/Game.h"

using PlayTest = PlayedLevel;

namespace {

const Command goOn{"goOn", {}};

Command sound(const char* name) {
    return {"playFX", {name}};
}

} // namespace

TEST_F(PlayTest, TheIntroLeadsToTheSlidesAndIsSavedOnceWatched) {
    const SmallLevel level{"forest", {2, 1}, {{"intro", outcome(60)}}};
    start(level);
    EXPECT_EQ(playingClip()->name, "intro");
    // Clips run at 30 frames a second and the arranging at 60, so a count of frames means a
    // different time in each.
    EXPECT_EQ(stage.frameRate, 30);
    EXPECT_FALSE(shows("ButtonRewind")) << "an intro must be seen before it can be skipped";
    EXPECT_FALSE(shows("ButtonPlay") || shows("b_up_0") || shows("initial_state"));

    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(diary, "saved ");
    EXPECT_EQ(record.levelIntro, 3);
    EXPECT_EQ(stage.frameRate, 60);
    EXPECT_TRUE(shows("ButtonPlay") && shows("b_up_0") && shows("initial_state"));
    // The second slide has a single option and thus no arrow to change it.
    EXPECT_FALSE(shows("ButtonRewind") || shows("b_up_1"));
    EXPECT_EQ(levelLayer().size(), 1u);

    start(level);
    EXPECT_TRUE(shows("ButtonRewind"));
}

TEST_F(PlayTest, AnArrangementPlaysTheClipThatItSpells) {
    struct Case {
        const char* clip;
        const char* told;
    };
    // Each group names a slide and its option, from left to right: after the drag slide 1 shows
    // option 1 and slide 2 option 2, which is 11_22. A leading 1 may name the play, and a third
    // digit the state of the option, so 1_111_221 fits as well. 12_22 asks for another option of
    // slide 1, so no clip starts.
    const Case cases[] = {
        {"11_22", "won:0,0 "}, {"1_11_22", "won:0,0 "}, {"1_111_221", "won:0,0 "}, {"12_22", ""}};
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.clip);
        startArranging(
            {"keys", {2, 2}, {{"intro", outcome(9)}, {expected.clip, outcome(9, {goOn})}}});
        drag({600, 900}, {0, -300});
        tap("ButtonPlay");
        seconds(2);
        EXPECT_EQ(diary, expected.told);
        EXPECT_EQ(shows("ButtonPlay"), diary.empty()) << "a won clip stays until the next level";
    }
}

TEST_F(PlayTest, AFailedPlayIsWoundBackAndLeavesTheSlidesWhereThePlayerPutThem) {
    startArranging(
        {"city", {1, 1, 1}, {{"intro", outcome(9)}, {"21_11_31", outcome(90)}}, 1, 0, false});
    EXPECT_FALSE(shows("b_left_0") || shows("b_right_2"));
    EXPECT_TRUE(shows("b_right_0") && shows("b_left_1") && shows("b_right_1") && shows("b_left_2"));
    // Drags slide 1 one place to the right, past slide 2, which gives the order 21_11_31, the only
    // one that has a clip.
    drag({200, 600}, {400, 0});
    tap("ButtonPlay");
    const std::weak_ptr<Clip> failed = playingClip();
    frames(91);
    EXPECT_EQ(player->playMode(), GameLevelPlayer::PLAY_MODE_PLAY);
    tap("ButtonPause");
    EXPECT_FALSE(shows("b_resume")) << "the tape takes no presses";

    ASSERT_TRUE(untilArranging());
    EXPECT_TRUE(failed.expired());
    EXPECT_EQ(centreOf("slide_2").x, 0);
    EXPECT_EQ(centreOf("slide_1").x, 400);
    // A clip starts only if the swapped order still counts and is not merely shown.
    tap("ButtonPlay");
    EXPECT_TRUE(playingClip());

    pressBack();
    tap("b_retry");
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(centreOf("slide_1").x, 0);
    drag({200, 600}, {400, 0});
    tap("ButtonPlay");
    EXPECT_TRUE(playingClip()) << "the slots have been put back with the slides";
}

// On Android each sound is asked for four frames before its time, and a clip's last cue starts
// none.
TEST_F(PlayTest, SoundsAreAskedForAheadOfTimeOnAndroid) {
    // On Android the cue of frame 8 sounds at 8 - 4 = 4; those of frames 1 and 3 would fall before
    // the clip and sound at frame 1. Elsewhere each sounds at its own frame, the last one
    // included.
    const Timeline clip = outcome(12, {sound("end"), goOn},
                                  {{1, {sound("a")}},
                                   {3, {sound("b"), {"setSlideOptionState", {1, 1, 2}}}},
                                   {8, {sound("c")}}});
    for (const auto& [android, heard] :
         {std::pair{true, "a@1 b@1 c@4 won:0,0 "}, {false, "a@1 b@3 c@8 end@12 won:0,0 "}}) {
        SCOPED_TRACE(heard);
        shell.android = android;
        audio.audioPlayCommandsEnabled = true;
        showPlayer();
        startArranging({"sounds", {1}, {{"intro", outcome(9)}, {"11", clip}}});
        tap("ButtonPlay");
        // Only the sound of a cue is brought forward: the state that stands beside "b" still
        // changes at frame 3.
        frames(2);
        EXPECT_EQ(frameOf("elements"), 1);
        frames(1);
        EXPECT_EQ(frameOf("elements"), 2);
        frames(12);
        EXPECT_EQ(diary, heard);
        // The next round shows a new player, and this one must be gone from the container by then.
        shell.container->removeAll();
    }
}

TEST_F(PlayTest, APlayLostLateTakesThePlayerBackToTheFirst) {
    // The first play is won with option 2 and leaves it in state 2, so the second play looks for
    // 2_122. There option 1 leads to 2_11, which fails and costs the first play too. The face of
    // the play button goes from 2 to 1 and back to 2 with it.
    const Command toSecond{"goOn", {2}}, changed{"setSlideOptionState", {1, 2, 2}};
    startArranging({"bridge",
                    {2},
                    {{"intro", outcome(9)},
                     {"12", outcome(60, {changed, toSecond})},
                     {"2_122", outcome(90, {goOn})},
                     {"2_11", outcome(90)}},
                    2});
    EXPECT_EQ(faceOf("ButtonPlay"), 2);
    const Point slide{200, 900}, up{0, -300}, down{0, 300};
    drag(slide, up);
    tap("ButtonPlay");
    // Held on to, so that it can be seen leaving the stage and coming back to be wound.
    const NodeRef first = playingClip();
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(faceOf("ButtonPlay"), 1);
    EXPECT_EQ(frameOf("initial_state"), 2);
    EXPECT_FALSE(first->parent());

    tap("ButtonPlay"); // with the option in the state that the first play gave it
    frames(60);
    tap("ButtonRewind");
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(faceOf("ButtonPlay"), 1) << "who takes a play back stays in it";
    EXPECT_EQ(frameOf("initial_state"), 2);

    drag(slide, down);
    tap("ButtonPlay");
    const NodeRef second = playingClip();
    ASSERT_TRUE(second);
    frames(92);
    EXPECT_TRUE(second->parent() && !first->parent()) << "the latest clip is wound first";
    frameUntil([&] { return !second->parent(); });
    EXPECT_TRUE(first->parent());
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(levelLayer().size(), 1u);
    EXPECT_EQ(faceOf("ButtonPlay"), 2);
    EXPECT_EQ(frameOf("initial_state"), 1);
    tap("ButtonPlay");
    // The last drag had set option 1, for which the first play has no clip; a clip starts because
    // option 2 is back in state 1.
    EXPECT_TRUE(playingClip())
        << "the slide shows the option of the first play, in its first state";
}

TEST_F(PlayTest, AClipIsObeyedOnlyWhileItPlays) {
    stage.registry.write("unlockAchievement",
                         UnlockAchievement([&](const std::string& key) { diary += key + " "; }));
    const Command unlock{"achievement", {"brave"}}, shake{"shake", {600, 5}};
    const Timeline clip =
        outcome(90, {{"setSlideOptionState", {1, 1, 2}}}, {{1, {unlock}}, {10, {shake}}});
    startArranging({"lava", {1, 1}, {{"intro", outcome(9)}, {"11_21", clip}}, 1, 0, false});
    // The shaking moves the layer that holds the scene, and not the scene itself.
    const Node& layer = *levelLayer().front()->parent();
    const auto shaken = [&] { return layer.x != 0 || layer.y != 0; };

    tap("ButtonPlay");
    // Stops short of the cue at frame 10, so nothing may have been shaken yet.
    frames(9);
    EXPECT_EQ(diary, "brave ");
    EXPECT_FALSE(shaken());
    EXPECT_TRUE(frameUntil(shaken));
    drag({200, 600}, {400, 0});
    EXPECT_EQ(find("slide_1")->x, 0) << "the slides stand still under the clip";

    frames(20);
    tap("ButtonRewind");
    Game::achievement("wound"); // as a cue does that the tape comes to
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(diary, "brave ");
    EXPECT_EQ(frameOf("elements"), 1) << "the last cue is not run";
    // Watches for as many frames as frameUntil allows: the tape passed frame 10 on its way back,
    // and that must not shake anything.
    EXPECT_FALSE(frameUntil(shaken));
}

TEST_F(PlayTest, OnlyTheSkippedIntroOfTheVillageRunsTheCuesThatItPasses) {
    stage.classes.commands["note"] = [this](Clip&, const std::vector<Value>&) { diary += "run "; };
    const Command note{"note", {}};
    // The cues lie on three frames in a row, so a tape that strode over some of them would give
    // fewer than three words.
    Timeline intro = outcome(900, {}, {{101, {note}}, {102, {note}}, {103, {note}}});
    intro.labels = {{"rewind", 800}};
    record.levelIntro = 3;
    for (const std::string codename : {"village", "forest"}) {
        start({codename, {2}, {{"intro", intro}}});
        diary.clear();
        tap("ButtonRewind");
        ASSERT_TRUE(untilArranging());
        EXPECT_EQ(diary == "run run run ", codename == "village") << codename << ": " << diary;
    }
}

TEST_F(PlayTest, AnExtraThatTheRecordHasNoBitForSavesNothing) {
    // Extra 7 has bit 6 in the record, so 33 would need bit 32, which a number of 32 bits lacks.
    startArranging(
        {"balls", {1}, {{"intro", outcome(9)}, {"11", outcome(9, {{"extra", {}}})}}, 1, 33});
    tap("ButtonPlay");
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(diary, "");
    EXPECT_FALSE(find("elements")->child("extra")->visible);
}

TEST_F(PlayTest, AnExtraStaysCollectedThoughThePlayFails) {
    Timeline clip = outcome(60, {}, {{20, {{"extra", {}}}}});
    clip.parts = {{"extra", "dot", 1, 60, {{}}}, {"extra_fx", "States", 1, 60, {{}}}};
    std::string unlocked;
    stage.registry.write("unlockAchievement",
                         UnlockAchievement([&](const std::string& key) { unlocked += key + " "; }));
    // Bits 0 to 4 and 10 to 13 make nine extras. Number 7 adds bit 6 for the tenth, which reaches
    // the marks of 10 and 5.
    record.extra = 0b1111'0000'0111'11;
    startArranging({"balls", {1}, {{"intro", outcome(9)}, {"11", clip}}, 1, 7});
    EXPECT_TRUE(find("elements")->child("extra")->visible);

    tap("ButtonPlay");
    EXPECT_TRUE(playingClip()->child("extra")->visible);
    frames(25);
    EXPECT_FALSE(playingClip()->child("extra")->visible);
    EXPECT_TRUE(playingClip()->child("extra_fx")->visible);
    EXPECT_EQ(diary, "saved ");
    EXPECT_EQ(record.extra, 0b1111'0001'0111'11u);
    EXPECT_EQ(unlocked, "extras_10 extras_5 ");

    ASSERT_TRUE(untilArranging());
    EXPECT_FALSE(find("elements")->child("extra")->visible);
    EXPECT_FALSE(find("initial_state")->child("extra")->visible);
    // The extra has been collected, so neither it nor its effect shows again, and nothing more is
    // saved.
    tap("ButtonPlay");
    EXPECT_FALSE(playingClip()->child("extra")->visible);
    frames(25);
    EXPECT_FALSE(playingClip()->child("extra_fx")->visible);
    EXPECT_EQ(diary, "saved ");
}

TEST_F(PlayTest, TheRewindButtonWindsToTheRewindPointFromEitherSide) {
    Timeline intro = outcome(300, {{"playFX", {"danger"}}, {"goOn", {3}}});
    intro.labels = {{"start", 10}, {"rewind", 200}};
    record.levelIntro = 3;
    // From 50 the tape runs forward by 150 frames, from 250 back by 50. Either way the last cue
    // decides the music and the state, 3, though from 50 its frame is never reached.
    for (const int pressedAt : {50, 250}) {
        SCOPED_TRACE(pressedAt);
        start({"village", {2}, {{"intro", intro}}});
        frames(pressedAt);
        EXPECT_EQ(faceOf("ButtonRewind"), pressedAt < 200 ? 2 : 1);
        const auto clip = playingClip();
        diary.clear();
        tap("ButtonRewind");
        EXPECT_FALSE(shows("ButtonRewind"));
        ASSERT_TRUE(untilArranging());
        EXPECT_NEAR(clip->currentFrame(), 200, 15);
        EXPECT_EQ(diary, "danger@" + std::to_string(clip->currentFrame()) + " ")
            << "the music is that of the intro's end, and nothing is saved";
        EXPECT_EQ(frameOf("initial_state"), 3);
        EXPECT_EQ(levelLayer().size(), 1u);
    }
}

TEST_F(PlayTest, TheLastChoiceIsNotWoundBackAndAnEndingEndsTheStory) {
    start({"final", {3}, {{"intro", outcome(90)}}, 1, 0, true, 9});
    frames(91);
    // The slides are there as soon as the intro has ended, with no tape in between.
    EXPECT_EQ(player->playMode(), GameLevelPlayer::PLAY_MODE_SELECT);

    record.levelIntro = 9;
    diary.clear();
    start({"ending2", {}, {{"intro", outcome(90, {{"end", {2}}})}}, 1, 0, true, 11});
    EXPECT_FALSE(shows("ButtonRewind"));
    // The 90 frames take three seconds, which leaves one for the verdict.
    seconds(4);
    EXPECT_EQ(diary, "won:0,2 ");
    // The endings are counted from 0 here, so the 2 of the cue is found under 1.
    EXPECT_EQ(endings.getEnding(1), EndingStateManager::ENDING_VIEWED);
}
