// What only shows in the levels as they are built.
#include "app/LevelTableFile.h"
#include "device/Files.h"
#include "game/Game.h"
#include "rehearsal/SlideArranger.h"
#include "story/Answer.h"

#include <gtest/gtest.h>

#include <set>

namespace {

constexpr Point rewindButton{1200, 655};

// The table of levels is read afresh from the installed file, and its entries are looked up by the
// index that the player tells. The arranger refers to the rehearsal and so comes after it.
struct LevelsTest : testing::Test {
    Rehearsal rehearsal;
    SlideArranger arranger{rehearsal};
    const std::vector<Level> levels = readLevelTableFile(installDirectory() / "cfg.qnt");

    // A failed ASSERT leaves just this function, not the test that called it.
    void arriveIn(const std::string& codename, const Platform& platform = {},
                  std::uint32_t extras = 0) {
        rehearsal.beginInLevel(codename, platform, extras);
        ASSERT_TRUE(arranger.waitForSlides());
    }

    // The first play on the way to the level's extra and its end.
    void playFirstOfAnswer() {
        // The answer is worked out from the slides as they are now, so they must have arrived. It
        // must not be empty either, as front() needs a first play.
        const Level& level = levels[rehearsal.levelPlayer().levelIndex()];
        arranger.arrange(findAnswer(level, arranger.slides()).front());
        arranger.pressPlay();
    }

    std::shared_ptr<const Clip> clip() const { return rehearsal.levelPlayer().currentAnimation(); }

    // Looks at each frame of the game until the slides can be arranged again.
    void watch(const std::function<void(const Clip&)>& look) {
        // The clip is held here, so that it can still be compared and asked for its stage when the
        // player has let go of it. A clip that follows it is not looked at.
        const auto watched = clip();
        ASSERT_TRUE(rehearsal.waitUntil([&] {
            if (watched->stage()) look(*watched);
            return rehearsal.levelPlayer().playMode() == GameLevelPlayer::PLAY_MODE_SELECT;
        }));
    }
};

} // namespace

TEST_F(LevelsTest, ComeFromTheAssetPack) {
    // Capturing must begin before the level is loaded, as the log tells from which of two places
    // its package came.
    testing::internal::CaptureStderr();
    arriveIn("house");
    const std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("level from asset pack"), log.npos);
    EXPECT_EQ(log.find("level from application dir"), log.npos);
}

TEST_F(LevelsTest, ASkippedIntroShowsItsTitleInThePlayersLanguage) {
    arriveIn("village");
    // Exchanged only after the level has begun, and put back below, because the function is shared
    // by all games of the process.
    const auto system =
        std::exchange(Game::languages, [] { return std::vector{std::string("fr")}; });
    rehearsal.levelPlayer().play();
    rehearsal.tap(rewindButton.x, rewindButton.y);
    std::set<std::string> read;
    watch([&](const Clip& intro) {
        // Frames count from 1 and labels from 0, so the title's frame 1 goes by label 0. A title
        // that never shows leaves the set empty, which fails the test as well.
        if (const auto title = intro.child<Clip>("title"))
            read.insert(title->labels().at(title->currentFrame() - 1).name);
    });
    // Reached even when the wait in watch fails, since its ASSERT leaves only watch.
    Game::languages = system;
    EXPECT_EQ(read, std::set<std::string>{"fr"});
}

TEST_F(LevelsTest, TheBoyOfShapesIsWoundBackWithALaterPlay) {
    arriveIn("shapes");
    playFirstOfAnswer();
    ASSERT_TRUE(arranger.waitForSlides());
    arranger.arrange({{0, 0}, {0, 1}, {0, 2}}); // which fails
    arranger.pressPlay();
    int lastSeenIn = 0; // his frame, from the end of the clip on
    watch([&](const Clip& play) {
        // From the last frame of the clip on, the boy's frame is noted at each look, through the
        // winding back. What remains is where he was seen last: 0 would mean that the end never
        // came, and a high frame that he was not wound back.
        const auto& boy = dynamic_cast<const Clip&>(*play.child("additionalAnm")->children().at(0));
        if (lastSeenIn > 0 || play.currentFrame() == play.totalFrames())
            lastSeenIn = boy.currentFrame();
    });
    EXPECT_GT(lastSeenIn, 0);
    EXPECT_LT(lastSeenIn, 50);
}

TEST_F(LevelsTest, ADragGoesOnBeneathTheButtons) {
    arriveIn("sky");
    const Slide& last = *arranger.slides().back();
    // The finger passes the height of the play button, 655, with the slide still in hand, and must
    // bring it to its last option.
    rehearsal.drag({1200, 570}, {1200, 715}, 0.4); // over the play button
    rehearsal.wait(1);
    EXPECT_EQ(last.optionSelectedIndex, int(last.options.size()) - 1);
    rehearsal.drag({1200, 150}, {1200, 20}, 0.4); // over the pause button
    rehearsal.wait(1);
    EXPECT_EQ(last.optionSelectedIndex, 0);
    arranger.pressPlay();
    EXPECT_TRUE(clip()) << "the buttons are there again";
}

TEST_F(LevelsTest, TheArrowsLieAboveTheButtonsAndMeetThemInNoLevel) {
    // Edges that just touch don't count: a rectangle that ends at 10 and one that begins at 10 do
    // not meet.
    const auto meet = [](const Rect& a, const Rect& b) {
        return a.x < b.right() && b.x < a.right() && a.y < b.bottom() && b.y < a.bottom();
    };
    // Each platform gets a game of its own, in which the player is then sent through all levels of
    // the table.
    for (const Platform& platform : {Platform{}, Platform{"tvOS", false}}) {
        Rehearsal game;
        game.beginInLevel("village", platform);
        GameLevelPlayer& player = game.levelPlayer();
        const auto& board = dynamic_cast<const LevelBoard&>(*player.children().front());
        EXPECT_GT(board.placeOf(*board.arrows), board.placeOf(*board.buttons));
        for (const Level& level : levels) {
            player.play(level);
            ASSERT_TRUE(game.waitUntil([&] { return player.levelIndex() == level.index; }));
            for (const NodeRef& arrow : board.arrows->children())
                for (const NodeRef& button : board.buttons->children())
                    EXPECT_FALSE(meet(arrow->bounds(), button->bounds()))
                        << level.codename << ": " << arrow->name << ", " << button->name;
        }
    }
}

TEST_F(LevelsTest, AGameThatRestsDuringATapeShowsNoTornBands) {
    arriveIn("snow");
    arranger.pressPlay();
    // The last child of the root is the one hidden below. If it were still part of the picture at
    // rest, hiding it would change the bytes.
    const NodeRef bands = rehearsal.stage.root().children().back();
    ASSERT_TRUE(rehearsal.waitUntil([&] { return rehearsal.seen("sign") != nullptr; }));
    rehearsal.wait(0.1);
    rehearsal.game->deactivateHandler();
    const Bytes resting = rehearsal.look();
    bands->visible = false;
    EXPECT_TRUE(std::ranges::equal(rehearsal.look(), resting));
}

TEST_F(LevelsTest, QuickStepsOfTheRemoteBackAndForthLeaveTheSlidesAsTheyWere) {
    arriveIn("gravity", {"tvOS", false});
    // Right and Left follow each other within a sixtieth of a second, so the second step comes
    // while the first may still be moving the slide. After a second of rest, order and place must
    // both be as at the start.
    for (const Key key : {Key::Right, Key::Select, Key::Right, Key::Left}) {
        rehearsal.stage.key(key, true);
        rehearsal.stage.key(key, false);
        rehearsal.wait(1. / 60);
    }
    rehearsal.wait(1);
    for (const auto& slide : arranger.slides()) {
        EXPECT_EQ(slide->position, slide->index);
        EXPECT_EQ(slide->draggableSprite->x, slide->draggableSprite->posX());
    }
}

TEST_F(LevelsTest, TheHintOfTheHouseComesBackWhicheverSlideWasTried) {
    arriveIn("house");
    const NodeRef board = rehearsal.levelPlayer().children().front();
    // Short drags that start on one side and then on the other, so that the hint is tried with
    // different slides.
    for (const double x : {300, 950}) {
        rehearsal.drag({x, 300}, {x - 60, 300}, 0.3);
        rehearsal.wait(1);
        EXPECT_TRUE(board->child("tut_1")) << x;
    }
}

TEST_F(LevelsTest, AnExtraIsAddedToWhateverTheRecordHolds) {
    // The lowest and the highest bit, to show that the others in the record are kept at both ends.
    constexpr std::uint32_t found = 0x8000'0001;
    arriveIn("mine", {}, found);
    playFirstOfAnswer();
    ASSERT_TRUE(arranger.waitForSlides());
    const std::uint32_t extra = levels[rehearsal.levelPlayer().levelIndex()].extra;
    // Extra n has bit n - 1: extra 3 would add 4 and make 0x80000005. The shift binds tighter than
    // the or. The level must have an extra, as 0 would give a negative shift.
    EXPECT_EQ(ProgressFile(rehearsal.storage).read()->extra, found | 1 << (extra - 1));
}

TEST_F(LevelsTest, WhoLeavesInTheFrameAfterAWinLeavesNoLevelLoaded) {
    arriveIn("house");
    playFirstOfAnswer();
    const GameFlow& flow = rehearsal.game->gameFlow();
    // The flow's index goes up with the win, and the key is pressed right after the frame in which
    // that is seen.
    ASSERT_TRUE(rehearsal.waitUntil([&] { return flow.indexLevelPlaying == 2; }));
    rehearsal.stage.key(Key::Back, true);
    rehearsal.wait(1);
    rehearsal.tap(674, 360); // leaves
    ASSERT_TRUE(rehearsal.waitUntil([&] { return flow.currentScreen() == flow.menuScreen; }, 5));
    // The class of a level's intro stands for its whole package: where it is gone, the level
    // counts as unloaded.
    for (const Level& level : levels)
        EXPECT_FALSE(rehearsal.stage.classes.has("Anm_" + level.codename + "_intro"))
            << level.codename;
}

TEST_F(LevelsTest, AnExtraSparklesFromWhenItIsFound) {
    for (const Level& level : levels) {
        if (level.extra == 0) continue;
        const auto file =
            installDirectory() / "assets/levels" / (level.codename + packageExtension);
        // The packages are read and not played. Only timelines with a part called extra_fx matter,
        // and in these each cue with the command "extra" must fall on the frame in which that part
        // begins.
        for (const auto& [name, definition] : readPackage(readFile(file), file).definitions) {
            const auto* timeline = std::get_if<std::shared_ptr<const Timeline>>(&definition);
            if (!timeline) continue;
            const auto sparkle = std::ranges::find((*timeline)->parts, "extra_fx", &Part::name);
            if (sparkle == (*timeline)->parts.end()) continue;
            for (const Cue& cue : (*timeline)->cues)
                if (std::ranges::count(cue.commands, "extra", &Command::name) > 0) {
                    EXPECT_EQ(sparkle->from, cue.frame) << name;
                }
        }
    }
}

TEST_F(LevelsTest, TheNoticeOfAnExtraStaysBelowWhoeverLiesOnTheGround) {
    arriveIn("circus");
    constexpr double lowGround = 1190; // most is at 1100, but a ring or a track dips below that
    const NodeRef notice = rehearsal.stage.classes.make("PictureUnlocked");
    // The bounds are taken from the notice's own origin, which is set at the base height here. As
    // y grows downwards, its upper edge must be at the low ground or further down.
    EXPECT_GE(Layout::baseHeight + notice->bounds().y, lowGround);
}
