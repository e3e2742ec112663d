/*
 * Follows the game from its launch to the title screen, on whole, broken and incomplete
 * installations. Each start has a stage whose time begins at 0, so the time at which "home"
 * appears is the length of the start. What a test does to the files or the record has to come
 * before start. The last tests go on from the title to see that storage, shared pictures and
 * pausing work.
 */
#include "InstalledGame.h"

namespace {

constexpr double splash = 3.5; // its time, and the half second in which it grows dark
// How long the game waits for a service that doesn't answer.
constexpr double patience = 5;

// Some steps of the start take a frame each.
constexpr double frames = 0.1;

// The limit of 30 seconds leaves room for the slowest start. An arrival of 0 means that there was
// none, and fails every comparison here.
struct StartTest : InstalledGame {
    // When the title screen appears.
    double arrival() { return arriveAt("home", 30) ? stage->now() : 0; }
};

} // namespace

TEST_F(StartTest, EveryStartReachesTheTitleWhenTheSplashIsOver) {
    const std::pair<ProgressRecord, const char*> records[] = {
        {{}, "home_0"},
        {{.level = 1, .levelIntro = 0}, "home_0"},
        {{.level = 2, .levelIntro = 2, .end = 2, .ending = 6}, "home_2"}};
    for (const Platform& platform : {phone, television}) {
        for (const auto& [record, background] : records) {
            SCOPED_TRACE(platform.operatingSystem + " at level " + std::to_string(record.level));
            remember(record);
            start(platform);
            EXPECT_NEAR(arrival(), splash, frames);
            EXPECT_EQ(stage->frameRate, 30);
            EXPECT_TRUE(stage->classes.has(background));
            EXPECT_EQ(flow().indexLevelPlaying, record.level);
            // The first level is loaded beforehand only for a new player, whose next step is that
            // level and not the map.
            EXPECT_EQ(stage->classes.has("Anm_one_intro"), record.level == 0);
            EXPECT_EQ(flow().settingsScreen != nullptr, !platform.android);
            EXPECT_EQ(darkness(), 1);
            wait(1.2);
            EXPECT_EQ(darkness(), 0);
        }
    }
}

TEST_F(StartTest, WhatFailsOrStaysSilentDoesNotHoldTheSplash) {
    struct Case {
        const char* what;
        std::function<void()> breakIt;
        // A failure that is reported costs nothing, since the splash lasts 3.5 seconds anyway.
        // Silence gives 6.5: the service starts at 1, is waited for 5, and growing dark takes the
        // last half.
        double arrival;
    };
    // The game service is started 1 second after the beginning, when the splash has appeared.
    const Case cases[] = {
        {"no splash", [&] { remove("splash"); }, splash},
        {"no background", [&] { remove("home/home_0"); }, splash},
        {"no first level", [&] { remove("levels/one"); }, splash},
        {"no service", [&] { set("trouble service"); }, splash},
        {"no play services", [&] { set("trouble \"play services\""); }, splash},
        {"a service that can't start", [&] { set("trouble start broken"); }, splash},
        {"a service that never starts", [&] { set("trouble start"); }, 1 + patience + 0.5},
        {"no signing in", [&] { set("trouble \"sign in\" refused"); }, splash},
        {"a sign-in without an answer", [&] { set("trouble \"sign in\""); }, 1 + patience + 0.5},
        {"no saved games", [&] { set("trouble \"saved games\""); }, splash},
        {"no list of saved games", [&] { set("trouble list offline"); }, splash},
        {"a list that never comes", [&] { set("trouble list"); }, 1 + patience + 0.5},
    };
    for (const Case& broken : cases) {
        SCOPED_TRACE(broken.what);
        // Undoes the case before, whose missing files and added settings would otherwise still be
        // there.
        installAfresh();
        broken.breakIt();
        start();
        EXPECT_NEAR(arrival(), broken.arrival, frames);
    }
}

TEST_F(StartTest, AGameWithoutItsOwnPartsSaysSoAndEnds) {
    const auto assets = phone.installDirectory / "assets";
    // Unlike the splash or a background, these are parts that the game can't do without.
    const std::filesystem::path parts[] = {assets / "application.pack", assets / "common.pack",
                                           assets / "menu.pack", assets / "home/home.pack",
                                           phone.installDirectory / "cfg.qnt"};
    // Both calls are inside the try, so it doesn't matter whether the error comes as the game is
    // built or in a later frame. An exception of another type gets through and fails the test.
    const auto expectTheEnd = [&] {
        try {
            start();
            arriveAt("home");
            ADD_FAILURE() << "it went on";
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(),
                         "A part of Tovarin is missing or damaged. Please install the game again.");
        }
    };
    for (const auto& part : parts) {
        SCOPED_TRACE(part);
        installAfresh();
        // Half a file stands for a damaged part, and the removal below for a missing one. Both
        // must give the same message.
        std::filesystem::resize_file(part, std::filesystem::file_size(part) / 2);
        expectTheEnd();
        std::filesystem::remove(part);
        expectTheEnd();
    }
}

TEST_F(StartTest, WithoutStorageTheGameIsPlayedAllTheSame) {
    const auto closed = folder / "closed";
    // A link to itself can't be resolved, so every access below it fails, where mere permissions
    // wouldn't stop an administrator.
    std::filesystem::create_symlink(closed, closed); // not even an administrator gets into it
    for (const std::filesystem::path& storage : {closed, {}}) {
        start({.installDirectory = phone.installDirectory, .storageDirectory = storage});
        EXPECT_NEAR(arrival(), splash, frames);
        // The save can't reach a file. That play then leads to the map, and not to the first
        // level, shows that the game still remembers it.
        game->saveState({.level = 1});
        flow().homeScreen->onPlay();
        EXPECT_TRUE(arriveAt("menu")) << "the record lasts as long as the game runs";
    }
    // With an empty storage path, the bare file name would mean the working directory, and nothing
    // may be written there.
    EXPECT_FALSE(std::filesystem::exists("tvn_st.dat"));
}

TEST_F(StartTest, TheFirstLevelFindsTheSharedPictures) {
    for (const Platform& platform : {phone, television}) {
        start(platform);
        bool there = false;
        // Set after start, which makes the stage, and before the first frame. It notes whether the
        // shared pictures are defined at the moment the scene is made, then builds a clip as
        // usual.
        stage->classes.makers["Scene_one"] = [&](std::shared_ptr<const Timeline> scene) {
            there = stage->classes.has("PictureUnlocked");
            return std::make_shared<Clip>(std::move(scene), stage->classes);
        };
        EXPECT_TRUE(arriveAt("home"));
        EXPECT_TRUE(there);
    }
}

TEST_F(StartTest, TheGameRestsWhileThePlayerIsElsewhere) {
    startAtHome();
    game->deactivateHandler();
    EXPECT_EQ(stage->frameRate, 0);
    // A second call must not take the 0 for the rate to return to: one activation still brings
    // back 30.
    game->deactivateHandler();
    game->activateHandler();
    EXPECT_EQ(stage->frameRate, 30);

    flow().homeScreen->onPlay();
    ASSERT_TRUE(arriveAt("level"));
    const auto paused = [&] { return stage->registry.flag("pausedSoundInGame"); };
    game->deactivateHandler();
    EXPECT_TRUE(paused());
    // Frames run again at once, but the sound of a level stays paused.
    game->activateHandler();
    EXPECT_TRUE(paused()) << "until the player goes on";
    EXPECT_EQ(stage->frameRate, 30);
}
