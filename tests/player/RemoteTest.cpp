/*
 * Plays levels with remote keys alone and checks where the slides end up, what glows, which hint
 * shows and what the diary says. The fixture sets the shell to tvOS and prepares the remote; a
 * test then brings a level to where its slides can be moved and sends it keys. Select takes hold
 * of the slide with the focus and lets it go again. The arrows move the focus, or the slide itself
 * while one is held, and PlayPause starts the play.
 */
#include "PlayedLevel.h"

#include "device/OffscreenCanvas.h"

namespace {

const Timeline hint{.frames = 30, .parts = {{"", "dot", 1, 30, {{}}}}};
// At the end of a clip this wins a level of one play; a clip without it leads back to arranging.
const Command goOn{"goOn", {}};

} // namespace

// Nothing on a TV can be touched: the whole level is played with the remote control.
class RemoteTest : public PlayedLevel {
protected:
    // The flavour must be set before a player is shown, because showPlayer goes by what the shell
    // names.
    RemoteTest() {
        shell.tvOS = true;
        shell.android = false;
        remote.init(stage);
    }

    // The key goes down and up without a frame between, then half a second lets its movement end.
    // Tests that need keys closer together call stage.key themselves.
    void press(std::initializer_list<Key> keys) {
        for (const Key key : keys) {
            stage.key(key, true);
            stage.key(key, false);
            seconds(0.5);
        }
    }

    // The hint that shows; empty when none does.
    std::string hintShown() const {
        for (const char* step : {"1", "2", "2B", "3"})
            if (shows(std::string("tut_") + step)) return step;
        return "";
    }
};

TEST_F(RemoteTest, MovesAndTurnsTheSlideThatIsHeld) {
    // Clips are named by slide and option from left to right: 21_12_31 is slide 2, then slide 1 at
    // its second option, then slide 3.
    const SmallLevel level{
        "city",
        {2, 1, 1},
        {{"intro", outcome(9)}, {"21_12_31", outcome(90)}, {"31_12_21", outcome(9, {goOn})}},
        1,
        0,
        false};
    startArranging(level);
    // If this turned slide 1, the next Up would turn it back to option 1, and the play wouldn't be
    // 21_12_31.
    press({Key::Up}); // nothing is held yet
    press({Key::Select, Key::Up, Key::Right, Key::PlayPause});
    EXPECT_TRUE(playingClip());
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(centreOf("slide_1").x, 400);
    press({Key::Left}); // still held, it moves
    EXPECT_EQ(centreOf("slide_1").x, 0);
    press({Key::Right, Key::Select});
    // The order is 2 1 3 before this line and 3 2 1 after it. The next line makes it 3 1 2 with
    // slide 1 still at option 2, which is the winning 31_12_21.
    press({Key::Right, Key::Select, Key::Left, Key::Left, Key::Select}); // slide 3
    press({Key::Right, Key::Select, Key::Right, Key::Select});           // slide 2
    press({Key::PlayPause});
    EXPECT_EQ(diary, "won:0,0 ");
}

// With only two options, either way would lead to the same one.
TEST_F(RemoteTest, UpTurnsToTheNextOptionAndDownToTheOneBefore) {
    // From option 1 of three, Up gives 2 and Down wraps round to 3. Only the expected clip carries
    // goOn, so a turn the wrong way leaves no win in the diary.
    for (const auto& [key, winning] : {std::pair{Key::Up, "12"}, {Key::Down, "13"}}) {
        startArranging({"city", {3}, {{"intro", outcome(9)}, {winning, outcome(9, {goOn})}}});
        diary.clear();
        press({Key::Select, key, Key::PlayPause});
        EXPECT_EQ(diary, "won:0,0 ") << winning;
    }
}

TEST_F(RemoteTest, QuickStepsBackAndForthLeaveTheSlidesInTheirSlots) {
    startArranging({"house", {1, 1}, {{"intro", outcome(9)}}, 1, 0, false});
    press({Key::Select});
    // These go straight to the stage, since press would let the first movement end. The two steps
    // cancel out, so both slides must come to rest exactly in their slots, at 0 and 400.
    stage.key(Key::Right, true); // both within a frame
    stage.key(Key::Left, true);
    seconds(0.5);
    EXPECT_EQ(centreOf("slide_1").x, 0);
    EXPECT_EQ(centreOf("slide_2").x, 400);
}

TEST_F(RemoteTest, TheSlideWithTheFocusGlows) {
    OffscreenCanvas screen{1136, 640};
    // Over a swelling and a fading: how the edge of the slot, a white panel, turns yellow.
    const auto glowOf = [&](int slot) -> std::string {
        // Twelve looks, seven frames apart, take in both ends of the swelling. White has a full
        // blue byte and yellow has little, so 255 less blue grows with the glow. Looks between 10
        // and 200 mean swelling, all above 80 steady, and none above 80 no glow.
        int dimmest = 255, brightest = 0;
        for (int look = 0; look < 12; ++look) {
            frames(7);
            stage.draw(screen.canvas());
            const int yellow = 255 - screen.pixels().data()[(200 * 1136 + slot * 200 + 3) * 4 + 2];
            dimmest = std::min(dimmest, yellow);
            brightest = std::max(brightest, yellow);
        }
        return dimmest > 80 ? "steady" : brightest > 80 ? "swelling" : "none";
    };
    const auto glows = [&] { return glowOf(0) + " " + glowOf(1); };

    startArranging({"forest", {1, 1}, {{"intro", outcome(9)}, {"11_21", outcome(600)}}});
    EXPECT_EQ(glows(), "swelling none");
    press({Key::Right, Key::Select});
    // A held slide glows steadily, while one that merely has the focus swells.
    EXPECT_EQ(glows(), "none steady");
    press({Key::Select});
    EXPECT_EQ(glows(), "none swelling");
    press({Key::PlayPause});
    EXPECT_FALSE(shows("selectable_1"));

    press({Key::Menu, Key::Right, Key::Select}); // begins again
    ASSERT_TRUE(untilArranging());
    // The focus was on the second slide when the play began; a new beginning puts it back on the
    // first.
    EXPECT_EQ(glows(), "swelling none");
}

TEST_F(RemoteTest, RewindsAndPausesButNotWhileATapeIsWound) {
    start({"forest", {1}, {{"intro", outcome(60)}, {"11", outcome(300)}}});
    press({Key::PlayPause});
    EXPECT_EQ(player->playMode(), GameLevelPlayer::PLAY_MODE_PLAY)
        << "a new intro can't be skipped";
    ASSERT_TRUE(untilArranging());
    press({Key::PlayPause});
    // Kept here so that its frame can still be read once the player is back at arranging.
    const auto clip = playingClip();
    seconds(5);
    // Winds the clip back. It bypasses press so that Menu comes only three frames into the
    // winding, when it mustn't open the pause.
    stage.key(Key::PlayPause, true);
    frames(3);
    press({Key::Menu});
    EXPECT_FALSE(find("darkOverlay"));
    ASSERT_TRUE(untilArranging());
    EXPECT_LT(clip->currentFrame(), 20);

    diary.clear();
    press({Key::PlayPause, Key::Menu});
    EXPECT_TRUE(find("darkOverlay"));
    const int frame = playingClip()->currentFrame();
    // During a pause this key must neither rewind the clip nor let it run on.
    press({Key::PlayPause});
    EXPECT_EQ(playingClip()->currentFrame(), frame);
    press({Key::Select}); // resumes
    EXPECT_GT(playingClip()->currentFrame(), frame);
    press({Key::Menu, Key::Right, Key::Select}); // begins again
    EXPECT_EQ(playingClip()->name, "intro");
    press({Key::Menu, Key::Right, Key::Right, Key::Right, Key::Select}); // the effects' switch
    EXPECT_FALSE(audio.sfxOn());
    // The pause is still open after the switch, so Menu now leaves the level. The 3 in the diary
    // matches the index that SmallLevel has by default.
    press({Key::Menu});
    EXPECT_EQ(diary, "left:3 ");
}

TEST_F(RemoteTest, AClipThatIsLeftBeforeItsFirstFrameStaysSilent) {
    Timeline clip = outcome(90);
    // With a sound at frame 1, the clip can't show even its first frame without being heard.
    clip.cues.insert(clip.cues.begin(), {1, {{"playFX", {"river"}}}});
    startArranging({"forest", {1}, {{"intro", outcome(9)}, {"11", clip}}});
    // No frame passes between these: the play begins, Menu pauses it and the second Menu leaves.
    for (const Key key : {Key::PlayPause, Key::Menu, Key::Menu}) stage.key(key, true);
    frames(2);
    EXPECT_EQ(diary, "left:3 ");
}

TEST_F(RemoteTest, IsTaughtStepByStep) {
    struct Step {
        Key key;
        const char* next; // hint
    };
    struct Case {
        SmallLevel level;
        std::vector<Step> steps;
    };
    const std::map<std::string, Timeline> clips{
        {"intro", outcome(9)}, {"12", outcome(60)}, {"11_21", outcome(60)}, {"21_11", outcome(60)}};
    // Each step pairs a key with the hint expected after it. Hint 1 asks for a slide to be held, 2
    // for it to be turned or moved, and 3 follows once it is right; undoing a step brings the
    // earlier hint back. In house, holding the right-hand slide gives 2B instead of 2. In forest,
    // moving the focus is the whole lesson.
    const Case cases[] = {
        {{"village", {2}, clips},
         {{Key::Select, "2"},
          {Key::Select, "1"},
          {Key::Select, "2"},
          {Key::Up, "3"},
          {Key::Down, "2"},
          {Key::Up, "3"}}},
        {{"house", {1, 1}, clips, 1, 0, false},
         {{Key::Right, "1"},
          {Key::Select, "2B"},
          {Key::Select, "1"},
          {Key::Left, "1"},
          {Key::Select, "2"},
          {Key::Right, "3"},
          {Key::Select, "3"}}},
        {{"forest", {1, 1}, clips}, {{Key::Select, "1"}, {Key::Select, "1"}, {Key::Right, ""}}}};
    for (const Case& lesson : cases) {
        SmallLevel level = lesson.level;
        SCOPED_TRACE(level.codename);
        // Every level gets all four hints, so that one shown at the wrong step has a clip and is
        // noticed.
        for (const char* step : {"1", "2", "2B", "3"})
            level.clips["Tut_tvOS_" + level.codename + "_" + step] = hint;
        startArranging(level);
        EXPECT_EQ(hintShown(), "1");
        for (const auto& [key, next] : lesson.steps) {
            press({key});
            EXPECT_EQ(hintShown(), next);
        }
        press({Key::PlayPause});
        EXPECT_EQ(hintShown(), "");
        ASSERT_TRUE(untilArranging());
        EXPECT_EQ(hintShown(), "") << "what was learnt isn't taught again";
    }
}
