/*
 * Leads the game from screen to screen by calling the screens' own callbacks, then checks where it
 * arrives, how long that takes, what is saved and which level packages are held. Each test begins
 * with a chosen record, at home, on the map or in a level. The helpers wait until a new screen has
 * grown bright, so that a test starts from a quiet picture. In this game index 0 is level one, 1
 * is two, 2 is final and 4 is ending2.
 */
#include "InstalledGame.h"

namespace {

struct FlowTest : InstalledGame {
    void startOnMap(const ProgressRecord& record) { startOnMap(record, phone); }
    void startOnMap(const ProgressRecord& record, const Platform& platform) {
        startAtHome(record, platform);
        flow().homeScreen->onPlay();
        ASSERT_TRUE(arriveAt("menu"));
        // A screen takes about a second to grow bright, so this leaves a little over.
        wait(1.2);
    }

    void startInLevel(std::uint32_t index, const ProgressRecord& record) {
        startOnMap(record);
        flow().menuScreen->onPlay(index);
        ASSERT_TRUE(arriveAt("level"));
        wait(1.2);
    }

    void win(std::uint32_t state = 0, std::uint32_t end = 0) {
        flow().levelPlayer->onLevelGoOn(state, end);
    }

    void beginAnew() {
        // The second button is looked up only after the first has been clicked, as it belongs to
        // the alert that the first one opens.
        for (const char* name : {"b_clear", "b_accept"}) {
            const NodeRef button = shown(name);
            ASSERT_TRUE(button) << name;
            button->clicked({});
        }
        wait(1);
        EXPECT_FALSE(shown("b_accept")) << "the alert has closed";
    }

    bool holds(const std::string& codename) { // that level's package
        return stage->classes.has("Anm_" + codename + "_intro");
    }

    // The seconds until the screen has gone and the next one comes.
    double until(const std::string& next) {
        const double begin = stage->now();
        // A screen that doesn't come fails the test here, and the time returned then means
        // nothing.
        EXPECT_TRUE(arriveAt(next)) << next;
        return stage->now() - begin;
    }
};

} // namespace

TEST_F(FlowTest, ScreensFollowEachOtherInTheDark) {
    startAtHome({.level = 1});
    flow().homeScreen->onPlay();
    EXPECT_NEAR(until("menu"), 0.5, 0.05);
    EXPECT_EQ(stage->frameRate, 60);
    EXPECT_EQ(darkness(), 1);
    // Half a second later the picture is half bright, so brightening takes twice as long as
    // darkening.
    wait(0.5);
    EXPECT_NEAR(darkness(), 0.5, 0.05);

    flow().menuScreen->onGallery();
    wait(0.05);
    // A change that began by making the picture black would show 1 here.
    EXPECT_LT(darkness(), 0.65) << "it grows dark again from where it was";
    EXPECT_NEAR(until("gallery"), 0.5, 0.05);
    flow().galleryScreen->onViewedChange(4);
    // Viewing is saved at once, with no wait in between.
    EXPECT_EQ(remembered().extraViewed, 4u);
    flow().galleryScreen->onBack();
    EXPECT_NEAR(until("menu"), 0.5, 0.05);
    flow().menuScreen->onBack();
    EXPECT_NEAR(until("home"), 0.5, 0.1);
    EXPECT_EQ(stage->frameRate, 30);
    wait(0.05);
    flow().homeScreen->onPlay();
    EXPECT_NEAR(until("menu"), 0.5, 0.05) << "though the picture had not begun to grow bright";
}

TEST_F(FlowTest, TheFirstLevelIsAtHandAsLongAsThePlayerHasNoOther) {
    startAtHome();
    // The package goes only after the launch, which has already loaded it for a player without
    // progress. That is why the level can still open, from home and later from the map.
    remove("levels/one");
    flow().homeScreen->onPlay();
    // The way from home straight into the first level takes a second, twice as long as the other
    // changes.
    EXPECT_NEAR(until("level"), 1, 0.05);
    EXPECT_EQ(flow().levelPlayer->playMode(), "playModePlay");

    flow().levelPlayer->onLevelExit(0);
    EXPECT_NEAR(until("menu"), 0.5, 0.05);
    flow().menuScreen->onPlay(0);
    EXPECT_NEAR(until("level"), 0.5, 0.05);
    EXPECT_TRUE(holds("one"));
}

TEST_F(FlowTest, TheMapHasTheLevelThatWasLeftInItsMiddle) {
    startInLevel(1, {.level = 2});
    flow().levelPlayer->onLevelExit(1);
    ASSERT_TRUE(arriveAt("menu"));
    // The names on the map count from 1, so index 1 is level_2.
    EXPECT_EQ((shown("level_2")->toScreen() * Point{}).x, stage->width / 2);
}

TEST_F(FlowTest, AWonLevelLeadsToTheNextInPlace) {
    startInLevel(0, {.level = 1});
    win();
    // The old package must be let go as well, or the packages would pile up from level to level.
    EXPECT_TRUE(waitUntil([&] { return holds("two") && !holds("one"); }, 1));
    EXPECT_EQ(darkness(), 0);
    // Winning level 0 again adds nothing for a player who has already reached 1.
    EXPECT_EQ(remembered().level, 1u);
    win();
    EXPECT_TRUE(waitUntil([&] { return holds("final") && !holds("two"); }, 1));
    EXPECT_EQ(remembered().level, 2u);
    EXPECT_EQ(screen(), "level");
}

TEST_F(FlowTest, TheLastLevelLeadsToTheEndingThatThePlayerChose) {
    struct Case {
        std::uint32_t choice;
        std::uint32_t before, after; // the states of the endings, packed
        const char* level;
    };
    // From 0, the first choice gives 1 and the second gives 3. A number with no ending of its own,
    // such as 9, is treated like the second.
    const Case cases[] = {{1, 0, 1, "ending1"},
                          {2, 0, 3, "ending2"},
                          {2, 6, 6, "ending2"}, // viewed before, which it stays
                          {9, 0, 3, "ending2"}};
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.choice);
        startInLevel(2, {.level = 2, .ending = expected.before});
        win(expected.choice);
        EXPECT_TRUE(waitUntil([&] { return holds(expected.level) && !holds("final"); }, 1));
        // The level stays 2: an ending doesn't count as a further level.
        EXPECT_EQ(remembered(),
                  ProgressRecord({.level = 2, .levelIntro = 0, .ending = expected.after}));
    }
}

TEST_F(FlowTest, AnEndingLeadsBackToTheTitle) {
    // The end is saved as 2 either way, whether the ending says so or passes 0.
    for (const std::uint32_t told : {2, 0}) { // an ending that doesn't tell its number has one too
        startInLevel(4, {.level = 2, .ending = 3});
        win(0, told);
        EXPECT_EQ(remembered().end, 2u);
        EXPECT_EQ(screen(), "level") << "its last picture stays";
        // A pause during the last picture must not leave its flag behind on the title.
        flow().levelPlayer->androidPause();
        EXPECT_NEAR(until("home"), 0.5, 0.1);
        EXPECT_FALSE(stage->registry.flag("pausedSoundInGame")) << "nothing is paused any more";
        EXPECT_TRUE(stage->classes.has("home_2") && !holds("ending2"));
        EXPECT_EQ(flow().indexLevelPlaying, 2u);
    }
}

TEST_F(FlowTest, ALevelThatIsMissingLeadsBackToTheMap) {
    remove("levels/two");
    startInLevel(0, {.level = 1});
    win();
    EXPECT_NEAR(until("menu"), 0.5, 0.1);
    // The level that was won is let go even though no other takes its place.
    EXPECT_FALSE(holds("one"));
    wait(1.2);

    // The map has closed itself to the pointer by then, so a refused level must open it again, or
    // the player would be stuck.
    flow().menuScreen->openToPointer(false); // as it does when the player has chosen
    flow().menuScreen->onPlay(1);
    wait(0.1);
    EXPECT_TRUE(flow().menuScreen->childrenTakePointer) << "the map can be used";
    // The refusal comes before the picture starts to darken.
    EXPECT_EQ(darkness(), 0);
    flow().menuScreen->onPlay(0);
    EXPECT_NEAR(until("level"), 0.5, 0.1);
}

TEST_F(FlowTest, ASecondWishIsDroppedWhileTheScreensChange) {
    startOnMap({.level = 1});
    flow().menuScreen->onPlay(1);
    flow().menuScreen->onBack();
    EXPECT_NEAR(until("level"), 0.5, 0.1);
    // Long enough to show that the second wish was dropped and not just put off.
    wait(3);
    EXPECT_EQ(screen(), "level");
}

TEST_F(FlowTest, AMissingScreenLeadsBackToTheMap) {
    remove("gallery");
    remove("settings");
    // The map offers the settings on a television, so both wishes can be tried there.
    startOnMap({.level = 1}, television);
    // The braces copy both callbacks before the first one runs, so the second doesn't depend on a
    // menu that may have been replaced by then.
    for (const auto& wish : {flow().menuScreen->onGallery, flow().menuScreen->onSettings}) {
        wish();
        // Time enough for the picture to grow dark and bright again.
        wait(1.8);
        EXPECT_EQ(screen(), "menu");
        EXPECT_EQ(darkness(), 0);
    }
}

TEST_F(FlowTest, AMissingFirstLevelLeadsToTheMap) {
    // Here the package is gone before the launch, so nothing of the level has been loaded and home
    // leads to the map instead.
    remove("levels/one");
    startAtHome();
    flow().homeScreen->onPlay();
    for (int attempt = 0; attempt < 2; ++attempt) {
        ASSERT_TRUE(arriveAt("menu"));
        wait(1.2);
        EXPECT_EQ(darkness(), 0);
        flow().menuScreen->onPlay(0);
        until("level");
    }
}

TEST_F(FlowTest, ANewBeginningBringsTheFirstLevelBack) {
    // The three players have nothing, some progress and a finished game; all must end up in the
    // same state.
    for (const ProgressRecord& before :
         {ProgressRecord{}, {.level = 1, .extra = 3}, {.level = 2, .end = 1, .ending = 2}}) {
        SCOPED_TRACE(before.level);
        startAtHome(before);
        beginAnew();
        EXPECT_EQ(remembered(), ProgressRecord());
        // A player who was further on needs the first package loaded again, since home will lead
        // straight into that level.
        EXPECT_TRUE(holds("one"));
        EXPECT_TRUE(stage->classes.has("home_0"));
        // The screen must take the pointer again once the alert is gone.
        EXPECT_TRUE(flow().homeScreen->childrenTakePointer);
        flow().homeScreen->onPlay();
        EXPECT_NEAR(until("level"), 1, 0.05);
    }
}

TEST_F(FlowTest, AtATelevisionTheGameBeginsAnewFromItsSettings) {
    startOnMap({.level = 1, .end = 1}, television);
    flow().menuScreen->onSettings();
    EXPECT_NEAR(until("settings"), 0.5, 0.05);
    beginAnew();
    EXPECT_EQ(remembered(), ProgressRecord());
    EXPECT_TRUE(holds("one"));
    flow().settingsScreen->onBack();
    EXPECT_NEAR(until("menu"), 0.5, 0.05);
    flow().menuScreen->onBack();
    EXPECT_NEAR(until("home"), 0.5, 0.1);
    // The title shown on the way back belongs to the cleared record, not to the end that was
    // reached before.
    EXPECT_TRUE(stage->classes.has("home_0"));
}
