/*
 * Checks how a player takes in a level: read ahead of its start, unreadable, found in the install
 * directory instead of the asset pack, or turned from a tree of clips into slides. The tests put
 * packs where the player looks, ask for a level and let frames run. What came of it shows in the
 * diary, where the callbacks leave a word each, and in the nodes of the level layer.
 */
#include "PlayedLevel.h"
#include "Recording.h"

class LoadingTest : public PlayedLevel {
protected:
    // The player is shown first because showPlayer makes it and sets its other callbacks; start
    // then finds it there and keeps it, so reads go on being noted.
    LoadingTest() {
        showPlayer();
        player->onLevelLoaded = [this] { diary += "read "; };
    }

    const SmallLevel first{"first", {2}, {{"intro", outcome(9)}, {"11", outcome(60)}}};
    const SmallLevel second{"second", {2}, {{"intro", outcome(60)}}, 1, 0, true, 4};
};

TEST_F(LoadingTest, ALevelReadAheadOfTimeWaitsForItsStart) {
    stage.classes.define("Mus_first_1", minuteOfSilence());
    startArranging(first);
    const std::weak_ptr<Node> scene = levelLayer().front();
    const SoundElement* const music = audio.playLevelMusicSound("1");
    deliver(second);
    player->loadLevel(second.level(), false);
    seconds(1);
    EXPECT_EQ(diary, "read ");
    EXPECT_FALSE(playingClip() || scene.expired());

    player->play();
    EXPECT_EQ(playingClip()->name, "intro");
    // The change of levels happens within play(): the old scene is gone and its classes are
    // withdrawn before another frame has run.
    EXPECT_TRUE(scene.expired());
    EXPECT_FALSE(stage.classes.has("Anm_first_11"));
    EXPECT_EQ(audio.levelCodename(), "second");
    seconds(0.5);
    EXPECT_NEAR(music->volume(), 0.5, 0.1);

    player->play(); // from the beginning, with nothing to read
    EXPECT_EQ(diary, "read ");
    EXPECT_EQ(playingClip()->currentFrame(), 1);
}

TEST_F(LoadingTest, ALevelThatCannotBeReadChangesNothing) {
    startArranging(first);
    const NodeRef scene = levelLayer().front();
    // Three ways to fail: bytes that are no package, a package with neither root nor definitions,
    // and no asset at all.
    assetPack["levels/damaged.pack"] = Bytes(std::vector<std::uint8_t>{1, 2, 3});
    assetPack["levels/empty.pack"] = writePackage({"", {}});
    for (const char* codename : {"damaged", "empty", "missing"})
        for (const bool atOnce : {true, false}) {
            SCOPED_TRACE(codename);
            diary.clear();
            player->loadLevel({.codename = codename, .index = 4}, atOnce);
            seconds(1);
            EXPECT_EQ(diary, "missing:4 ");
            EXPECT_EQ(levelLayer().front(), scene);
        }
    player->onLevelError = {};
    player->loadLevel({.codename = "missing"});
    seconds(1);
    tap("ButtonPlay");
    EXPECT_TRUE(playingClip());
    EXPECT_TRUE(untilArranging());
}

TEST_F(LoadingTest, WhatFailedUnheardIsTriedAgainWhenItIsToBePlayed) {
    // Takes the listener away, so the first failure goes unheard; play() then has to try the read
    // again and tell of it once.
    const auto listening = std::exchange(player->onLevelError, {});
    player->loadLevel(first.level(), false);
    seconds(1);
    player->onLevelError = listening;
    player->play();
    seconds(1);
    EXPECT_EQ(diary, "missing:3 ");
    deliver(first);
    player->play();
    EXPECT_TRUE(untilArranging());
}

TEST_F(LoadingTest, TheInstallDirectoryHelpsOutForTheAssetPack) {
    // deliver goes by this flag: while it is off, the pack is written to the install directory,
    // and the asset pack has nothing to offer on Android.
    shell.android = false;
    deliver(first);
    shell.android = true;
    player->play(first.level());
    EXPECT_TRUE(untilArranging());

    shell.readAsset = [](const std::string&) -> std::optional<Bytes> {
        throw std::runtime_error("the asset pack is damaged");
    };
    player->play(first.level());
    frames(1);
    EXPECT_EQ(playingClip()->name, "intro");
}

TEST_F(LoadingTest, ALevelWithoutAnIntroCanStillBePlayed) {
    start({"short", {2}, {}});
    EXPECT_EQ(player->playMode(), GameLevelPlayer::PLAY_MODE_SELECT);
}

TEST_F(LoadingTest, ASceneIsReadIntoSlides) {
    const auto slide = [this](int number, double y, int options, bool fixed = false) {
        const auto timeline = std::make_shared<Timeline>();
        if (fixed) timeline->marks = {"fixed"};
        const auto clip = std::make_shared<Clip>(timeline, stage.classes);
        clip->name = "slide_" + std::to_string(number);
        clip->x = 400 * number + 0.4;
        clip->y = y;
        for (int i = 1; i <= options; ++i) {
            const auto option = std::make_shared<Clip>();
            option->name = "opt_" + std::to_string(i);
            clip->add(option);
        }
        return clip;
    };
    struct Case {
        std::vector<std::shared_ptr<Clip>> slides;
        std::string read; // each slide's number, whether it can be moved, and its first option
    };
    // A gap in the numbers ends the reading, so slide 4 is not taken after 2. A slide without
    // options is dropped, and one left alone cannot be moved; one fixed slide fixes its neighbour
    // too. The first option is -y / 1280, rounded and kept in range: -640 gives 0.5 and so 1,
    // -3840 gives 3 and so 2, the last of three.
    const Case cases[] = {
        {{slide(1, 0, 1), slide(2, 0, 1), slide(4, 0, 1)}, "1m0 2m0 "},
        {{slide(1, 0, 1), slide(2, 0, 0)}, "1f0 "},
        {{slide(1, 0, 1, true), slide(2, 0, 1)}, "1f0 2f0 "},
        {{slide(1, -1280, 3), slide(2, -3840, 3), slide(3, 200, 3), slide(4, -640, 3)},
         "1m1 2m2 3m0 4m1 "},
    };
    for (const Case& expected : cases) {
        const auto root = std::make_shared<Clip>();
        for (const auto& clip : expected.slides) root->add(clip);
        const LevelScene scene(root, shell);
        std::string read;
        for (const auto& sprite : scene.sprites()) {
            const Slide& slide = *sprite->slide();
            read += slide.id + (slide.fixedPosition ? "f" : "m") +
                    std::to_string(slide.firstOptionSelectedIndex) + " ";
            EXPECT_EQ(sprite->parent(), root.get());
            EXPECT_EQ(sprite->x, 400 * std::stoi(slide.id));
        }
        EXPECT_EQ(read, expected.read);
    }
}
