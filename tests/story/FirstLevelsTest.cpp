/*
 * Plays the first levels by touches at fixed places or by the keys of a remote control, and checks
 * that they are lost, won and heard as they should be. The fixture runs a game whose sound ends in
 * an Ear, and its helpers wait for a play mode and tell whether it came. A test waits until the
 * slides can be arranged, moves them, presses play and then looks at the index of the level or at
 * the recorded starts.
 */
#include "device/PhoneSpeaker.h"
#include "rehearsal/Rehearsal.h"
#include "story/Attendant.h"
#include "story/Ear.h"

#include <gtest/gtest.h>

namespace {

constexpr Point playButton{1200, 655}, rewindButton = playButton;

struct FirstLevelsTest : testing::Test {
    // Owned by the speaker that the rehearsal is given. It must be declared before the rehearsal,
    // whose initializer uses it.
    Ear* const ear = new Ear;
    Rehearsal rehearsal{std::make_unique<PhoneSpeaker>(std::unique_ptr<Speaker>(ear))};

    bool inMode(std::string_view mode) {
        return rehearsal.waitUntil(
            [&] { return rehearsal.game->gameFlow().levelPlayer->playMode() == mode; });
    }

    bool arranging() { return inMode("playModeSelect"); }

    bool play() {
        rehearsal.tap(playButton.x, playButton.y);
        return inMode("playModePlay");
    }

    std::uint32_t level() { return rehearsal.game->gameFlow().indexLevelPlaying; }

    // Presses play and gives what the clip plays, each effect with the frame in which it starts.
    std::string playAndListen() {
        // Emptied so that the first start from here on is that of the button's own sound, from
        // which the others are counted. If the tap makes no sound, at(0) throws.
        ear->starts.clear();
        rehearsal.tap(playButton.x, playButton.y);
        const std::size_t pressed = ear->starts.at(0).frame;
        rehearsal.wait(5);
        std::string sounds;
        // The button's sound is left out, and the list ends where a failed play begins to be wound
        // back.
        for (const Ear::Start& start : ear->starts) {
            const std::string name = nameOf(*start.sound, rehearsal.stage.classes);
            if (name == "SFX_gamePlay") continue;
            if (name.starts_with("SFX_rewind")) break;
            // Counted in frames of the clip, 30 to a second: SFX_heroVJump, heard 1.7 seconds
            // after the press, becomes "51 heroVJump, ".
            const double seconds = double(start.frame - pressed) / soundFramesPerSecond;
            sounds += std::to_string(std::lround(seconds * 30)) + " " + name.substr(4) + ", ";
            EXPECT_NEAR(ear->loudness(start), start.volume, 0.2) << name;
        }
        return sounds;
    }
};

} // namespace

TEST_F(FirstLevelsTest, AreWonWithOneFinger) {
    rehearsal.beginInLevel("village");
    ASSERT_TRUE(arranging());
    ASSERT_TRUE(play());
    ASSERT_TRUE(arranging()) << "who falls on the boxes can try again";
    EXPECT_EQ(level(), 0u);
    rehearsal.drag({500, 500}, {500, 250}, 0.3);
    ASSERT_TRUE(play());
    ASSERT_TRUE(rehearsal.waitUntil([&] { return level() == 1; })) << "the cart leads on";

    ASSERT_TRUE(arranging());
    ASSERT_TRUE(play());
    ASSERT_TRUE(arranging()) << "the door is locked";
    rehearsal.drag({300, 300}, {950, 300}, 0.5);
    ASSERT_TRUE(play());
    ASSERT_TRUE(rehearsal.waitUntil([&] { return level() == 2; })) << "the key opens it";
}

TEST_F(FirstLevelsTest, CanBeWonTwiceWithoutSkippingOne) {
    rehearsal.beginInLevel("village");
    const auto win = [&] {
        ASSERT_TRUE(arranging());
        rehearsal.drag({500, 500}, {500, 250}, 0.3);
        ASSERT_TRUE(play());
    };
    win();
    ASSERT_TRUE(rehearsal.waitUntil([&] { return level() == 1; }));
    // The flow already counts level 1 while the player still holds level 0. So level 0 is won a
    // second time below, and that win must not raise the count to 2.
    rehearsal.game->deactivateHandler(); // the phone rings before the next level is there
    rehearsal.game->activateHandler();
    rehearsal.wait(1);
    rehearsal.tap(529, 360); // retry
    win();
    // Waits for the player's own index, as the flow's has been 1 since the first win and would end
    // the wait at once.
    ASSERT_TRUE(rehearsal.waitUntil(
        [&] { return rehearsal.game->gameFlow().levelPlayer->levelIndex() != 0; }));
    EXPECT_EQ(level(), 1u);
}

TEST_F(FirstLevelsTest, AreWonWithARemoteControl) {
    rehearsal.beginInLevel("village", {"tvOS", false});
    const auto press = [&](std::initializer_list<Key> keys) {
        ASSERT_TRUE(arranging());
        for (const Key key : keys) {
            rehearsal.stage.key(key, true);
            rehearsal.stage.key(key, false);
            rehearsal.wait(0.5);
        }
    };
    // Up and Right do here what the drags upwards and to the right do in the test with one finger.
    press({Key::Select, Key::Up, Key::PlayPause});
    ASSERT_TRUE(rehearsal.waitUntil([&] { return level() == 1; }));
    press({Key::Select, Key::Right, Key::PlayPause});
    ASSERT_TRUE(rehearsal.waitUntil([&] { return level() == 2; }));
}

// The cues say 51, 52, 60 ... They are run four frames early and played three frames late; the
// last frame is what a real output takes. The press of the button, from which these count, is heard
// at once.
TEST_F(FirstLevelsTest, SoundAsTheyShould) {
    rehearsal.beginInLevel("village");
    ASSERT_TRUE(arranging());
    EXPECT_EQ(
        playAndListen(),
        "50 heroJump, 51 heroVJump, 59 heroBox, 60 heroVHit, 68 woodBoxBreak, 70 fallFloor, ");
    // The first list is of a play with the slides as they lay, which fails. The second is of the
    // winning arrangement, so it ends with the portal.
    ASSERT_TRUE(arranging());
    rehearsal.drag({500, 500}, {500, 250}, 0.3);
    rehearsal.wait(1);
    EXPECT_EQ(playAndListen(),
              "50 heroJump, 52 heroVJump, 59 fallKart, 59 heroVComplain, 72 enemy2Floor, "
              "84 heroStepNormal2, 92 heroStepNormal6, 100 heroStepNormal4, 108 heroStepNormal3, "
              "114 portalIn, ");
}
