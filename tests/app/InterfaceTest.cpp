/*
 * Checks what the player sees and hears around the screens: the popup for an extra, the music, the
 * pause and the buttons. The tests call the handlers of screens and game directly, let stage time
 * pass with wait, and then look at the stage or at Audio::controller. Sounds have to be installed
 * before startAtHome, because the game learns of them as it starts.
 */
#include "InstalledGame.h"

#include "Recording.h"
#include "audio/Audio.h"

namespace {

struct InterfaceTest : InstalledGame {
    // Sounds for the shared package, beside what it holds anyway.
    void installSounds(const std::vector<std::string>& names) const {
        // Installing replaces the whole package, so the pictures it normally holds have to be
        // written again along with the sounds.
        PackageContent content = common();
        for (const std::string& name : names)
            content.definitions.emplace_back(name, minuteOfSilence());
        install("common", content);
    }

    // How far the popup has come up, from 0 to 1; below 0 when it isn't there.
    double popup() const {
        // The popup's layer is the last one, and is there only while it shows. Its content rises
        // from y 1590 to 1280, so 1435 gives 155 / 310, which is 0.5.
        const auto& layers = stage->root().children().front()->children();
        return layers.size() > 1 ? (1590 - layers.back()->children().front()->y) / 310 : -1;
    }

    static bool sounds(const std::string& track) {
        const SoundElement* music = Audio::controller->getMusicSound(track);
        return music && music->playing();
    }
};

} // namespace

TEST_F(InterfaceTest, AnExtraIsAnnouncedForThreeAndAHalfSeconds) {
    startAtHome({.level = 1});
    game->saveState({.extraViewed = 1});
    EXPECT_LT(popup(), 0);
    game->saveState({.extra = 1});
    struct Moment {
        double time, least, most;
    };
    // Time since the extra was saved, and the range allowed then: still down at 0.45, on its way
    // at 1, fully up from 1.6 to 2.95, gone at 3.65.
    const Moment moments[] = {{0.1, 0, 0},  {0.45, 0, 0},  {1, 0.5, 0.95}, {1.6, 1, 1},
                              {2.95, 1, 1}, {3.3, 0, 0.6}, {3.65, -1, -1}};
    double passed = 0;
    for (const Moment& expected : moments) {
        // The times count from the announcement but wait takes a difference, so the previous time
        // is swapped out here: 0.1 first, then 0.35, then 0.55.
        wait(expected.time - std::exchange(passed, expected.time));
        EXPECT_GE(popup(), expected.least) << expected.time;
        EXPECT_LE(popup(), expected.most) << expected.time;
    }
}

TEST_F(InterfaceTest, SharedSoundsAreKnownFromTheStart) {
    // "SFXes_no" starts with SFX but lacks the underscore after it, so it must not turn up as the
    // sound "no".
    installSounds({"SFX_back", "SFX_back_far", "SFXes_no", "SFX_rewindEffectLoop", "Mus_calm"});
    startAtHome();
    const AudioController& audio = *Audio::controller;
    ASSERT_TRUE(audio.hasSFXSound("back") && audio.hasSFXSound("rewindEffectLoop"));
    EXPECT_EQ(audio.getSFXSound("back")->soundVolume(), 0.5);
    EXPECT_EQ(audio.getSFXSound("rewindEffectLoop")->soundVolume(), 0.1);
    EXPECT_TRUE(audio.getMusicSound("calm")->sync);
    EXPECT_FALSE(audio.hasSFXSound("no"));
}

TEST_F(InterfaceTest, TheHomeMusicEndsWhereALevelBegins) {
    installSounds({"Mus_homeScreen"});
    startAtHome();
    EXPECT_FALSE(Audio::controller->getMusicSound("homeScreen")->sync);
    EXPECT_TRUE(sounds("homeScreen"));
    // A new player goes straight into the first level, so the music has to fade. With level 1 on
    // record, further down, the same call leads to the map.
    flow().homeScreen->onPlay();
    wait(0.9);
    EXPECT_TRUE(sounds("homeScreen"));
    wait(0.2);
    EXPECT_FALSE(sounds("homeScreen"));

    startAtHome({.level = 1});
    flow().homeScreen->onPlay();
    wait(2);
    EXPECT_TRUE(sounds("homeScreen")) << "the map has the same music";
    flow().menuScreen->onPlay(1);
    wait(1.2);
    EXPECT_FALSE(sounds("homeScreen"));
}

TEST_F(InterfaceTest, NothingSoundsWhileThePlayerIsElsewhere) {
    installSounds({"Mus_homeScreen", "Mus_calm"});
    startAtHome();
    const SoundElement& music = *Audio::controller->getMusicSound("homeScreen");
    game->deactivateHandler();
    EXPECT_TRUE(music.paused());
    game->activateHandler();
    EXPECT_FALSE(music.paused());

    flow().homeScreen->onPlay();
    ASSERT_TRUE(arriveAt("level"));
    const SoundElement& mood = *Audio::controller->playMusicSound("calm");
    // On the title screen coming back was enough to resume the music. In a level it isn't.
    game->deactivateHandler();
    game->activateHandler();
    EXPECT_TRUE(mood.paused()) << "the pause layer holds it until he goes on";
}

TEST_F(InterfaceTest, AButtonGrowsWhileItIsPressed) {
    startAtHome();
    Clip button;
    game->initScaleUpButton(button);
    // Letting go and moving off the button both have to undo the growth. Pointers are used so that
    // the button's own signals are raised.
    for (Signal<const PointerEvent&>* const end : {&button.released, &button.left}) {
        button.pressed({});
        EXPECT_EQ(button.scaleX, 1.125);
        (*end)({});
        EXPECT_EQ(button.scaleY, 1);
    }
}
