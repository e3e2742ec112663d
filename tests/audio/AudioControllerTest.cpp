/*
 * Plays, fades, pauses and winds sounds through an AudioController, then checks both the elements
 * it hands out and the channels that reach a TestSpeaker. A test defines its classes first,
 * because the controller finds sounds by class name. The recordings are a minute of silence, so
 * positions, volumes and counts are what can be compared. Elements tell what the controller
 * believes, such as whether a track plays, while the speaker shows what was really started.
 * Passing time moves the tweens and the channels together.
 */
#include "audio/AudioController.h"

#include "Recording.h"
#include "TestSpeaker.h"

#include <gtest/gtest.h>

namespace {

constexpr unsigned ENDLESS = AudioController::INFINITE_LOOPS;

struct AudioControllerTest : testing::Test {
    TestSpeaker speaker;
    Tweens tweens;
    ClassSpace classes;
    // Stays below the speaker, tweens and classes, since members are built in the order of their
    // declaration and this one is given all three.
    AudioController audio{classes, speaker, tweens};

    void define(std::initializer_list<const char*> names) {
        for (const char* name : names) classes.define(name, minuteOfSilence());
    }

    // Tweens and speaker take turns in twenty small steps, so that a fade and the sound it changes
    // stay together. A pass(10) goes in steps of half a second.
    void pass(double seconds) {
        constexpr int frames = 20;
        for (int i = 0; i < frames; ++i) {
            tweens.advance(seconds / frames);
            speaker.advance(seconds / frames);
        }
    }

    // For tracks that are already known, since the result is dereferenced without a look.
    SoundElement& music(const char* name) { return *audio.getMusicSound(name); }

    // The current level's track, which these tests have made known before.
    SoundElement& track(const char* name) { return *audio.addLevelMusicSound(name); }
};

} // namespace

TEST_F(AudioControllerTest, FindsTheTracksOfALevelByTheirNumbers) {
    // The ending _off makes a track begin at volume 0, and _syncoff clears its sync. Number 4 is
    // left out on purpose: the search counts up from 1 and ends at the first gap, so 5 isn't
    // found.
    define({"Mus_forest_1", "Mus_forest_1_off", "Mus_forest_2_off", "Mus_forest_3_syncoff",
            "Mus_forest_5_off"});
    audio.addLevelMusic("forest");
    EXPECT_EQ(audio.levelCodename(), "forest");

    struct Case {
        const char* key;
        double volume;
        bool sync;
    };
    for (const Case& each : {Case{"1", 1, true}, Case{"2", 0, true}, Case{"3", 1, false}}) {
        SCOPED_TRACE(each.key);
        EXPECT_EQ(track(each.key).volume(), each.volume);
        EXPECT_EQ(track(each.key).soundVolume(), 0.5);
        EXPECT_EQ(track(each.key).sync, each.sync);
    }
    EXPECT_FALSE(audio.stopLevelMusicSound("5")) << "beyond a gap";
    EXPECT_EQ(audio.playLevelMusicSound("5")->volume(), 1) << "made known by its first use";
    EXPECT_FALSE(audio.playLevelMusicSound("4"));

    // Adding the level's music a second time must leave known tracks as they are, not set them
    // back to what their class names say.
    track("2").setVolume(0.3);
    track("1").sync = false;
    audio.addLevelMusic();
    EXPECT_EQ(track("2").volume(), 0.3);
    EXPECT_FALSE(track("1").sync);
}

TEST_F(AudioControllerTest, FindsTheSharedSoundsAmongAllClasses) {
    // A second underscore keeps a class out of the shared sounds, as in SFX_back_2 and
    // Mus_forest_1, except for the ending _syncoff. SFXs_bang has the wrong prefix. With both
    // Mus_calm_syncoff and Mus_calm defined, calm keeps step.
    define({"SFX_back", "SFX_back_2", "SFX_rewindEffectLoop", "SFX_hero_jump", "SFXs_bang", "Music",
            "Mus_calm_syncoff", "Mus_calm", "Mus_homeScreen_syncoff", "Mus_forest_1"});
    // Made known before the search, so its sound volume of 0.1 has to survive, while the newly
    // found "back" gets 0.5.
    audio.addSFXSound("rewindEffectLoop", nullptr, 0.1);
    audio.addSharedSounds();

    EXPECT_EQ(audio.getSFXSound("back")->soundVolume(), 0.5);
    EXPECT_EQ(audio.getSFXSound("rewindEffectLoop")->soundVolume(), 0.1);
    EXPECT_TRUE(music("calm").sync);
    EXPECT_FALSE(music("homeScreen").sync);
    for (const char* none : {"back_2", "hero", "hero_jump", "bang"})
        EXPECT_FALSE(audio.hasSFXSound(none)) << none;
    EXPECT_FALSE(audio.hasMusicSound("forest"));
    EXPECT_TRUE(audio.playSFXSound("hero_jump")) << "its whole name still finds it";
}

TEST_F(AudioControllerTest, PlaysTheEffectsOfClipsInTheirLevel) {
    define({"SFX_steps", "Mus_notAnEffect"});
    audio.default_audioPlayFX("steps");
    EXPECT_TRUE(audio.getSFXSound("steps")->playing()) << "without a level, the shared one";
    audio.stopAllPlayingSFXSounds();

    // Once a level is set, the effect of a clip is an element of that level, apart from the shared
    // one of the same name. It has a sound volume of 1, so 0.65 reaches the speaker unchanged.
    audio.setLevelCodename("forest");
    audio.default_audioPlayFX("steps", 0.65, -1);
    EXPECT_FALSE(audio.getSFXSound("steps")->playing());
    EXPECT_DOUBLE_EQ(speaker.last().mix.volume, 0.65);
    EXPECT_EQ(speaker.last().mix.pan, -1);

    // Left out, the volume stays at the 0.65 of the last start, but the pan goes back to 0.
    audio.default_audioPlayFX("steps");
    EXPECT_EQ(speaker.sounding(), 1) << "an effect has one voice";
    EXPECT_DOUBLE_EQ(speaker.last().mix.volume, 0.65);
    EXPECT_EQ(speaker.last().mix.pan, 0);

    audio.default_audioPlayFXLoop("steps", -1, 3);
    EXPECT_EQ(speaker.last().repeats, 3u);
    audio.audioStopFX("steps");
    EXPECT_EQ(speaker.sounding(), 0);
    audio.default_audioPlayFX("notAnEffect");
    EXPECT_EQ(speaker.sounding(), 0);
}

TEST_F(AudioControllerTest, AFadedEffectStopsAndKeepsItsVolume) {
    define({"SFX_night"});
    // The effect is stopped at the end of its fade whatever the target is, so a fade to full
    // volume silences it too.
    for (const double volume : {1., 0.}) {
        SoundElement& night = *audio.playSFXSound("night", true);
        audio.audioFadeFX("night", volume, 0.5);
        pass(0.4);
        EXPECT_TRUE(night.playing());
        pass(0.2);
        EXPECT_FALSE(night.playing());
        EXPECT_EQ(night.volume(), volume);
    }
    audio.audioFadeFX("night", 1, 0.5);
    EXPECT_EQ(speaker.sounding(), 0) << "a fade starts no effect";
}

TEST_F(AudioControllerTest, TracksStartInStepWithTheOneBeforeThem) {
    define({"Mus_calm", "Mus_danger", "Mus_homeScreen_syncoff"});
    audio.default_audioPlayMusic("calm");
    EXPECT_EQ(speaker.last().start, 0);
    pass(10);

    // The new track takes its start from the one that is still playing, so calm at 10 seconds
    // makes danger start at 10,000 ms. At half of the 3 seconds both are at 0.5.
    audio.audioFadeOutAndStopMusic("calm", 3);
    audio.audioFadeInMusic("danger", 3);
    EXPECT_NEAR(speaker.last().start, 10'000, 1);
    EXPECT_EQ(speaker.last().repeats, ENDLESS);
    EXPECT_EQ(speaker.last().mix.volume, 0);
    pass(1.5);
    EXPECT_NEAR(music("calm").volume(), 0.5, 0.01);
    EXPECT_NEAR(music("danger").volume(), 0.5, 0.01);
    pass(2);
    EXPECT_FALSE(music("calm").playing());
    EXPECT_EQ(music("danger").volume(), 1);

    // Playing a track that already plays restarts it at its own position: 10 seconds at its start
    // plus 1.5 and 2 passed make 13,500 ms.
    audio.playMusicSound("danger");
    EXPECT_NEAR(speaker.last().start, 13'500, 1) << "the leader goes on from where it is";
    audio.playMusicSound("homeScreen");
    EXPECT_EQ(speaker.last().start, 0) << "this one keeps no step";
    pass(1);
    // Although no repeats are asked for, a start part-way in step loops until stopped. The start
    // is 13,500 plus 1,000 ms, so homeScreen, which is at 1,000, did not lead.
    audio.playMusicSound("calm", nullptr, 0);
    EXPECT_NEAR(speaker.last().start, 14'500, 1);
    EXPECT_TRUE(music("calm").looping());

    audio.stopAllPlayingMusicSounds();
    EXPECT_EQ(speaker.sounding(), 0);
    // With nothing left to follow it starts at 0, and there the count of 0 repeats holds.
    audio.playMusicSound("calm", nullptr, 0);
    EXPECT_EQ(speaker.last().start, 0);
    EXPECT_FALSE(music("calm").looping());
}

TEST_F(AudioControllerTest, NumbersMeanTheLevelsTracksAndTextsTheSharedOnes) {
    define({"Mus_forest_1", "Mus_forest_2_off", "Mus_1", "Mus_7"});
    audio.addLevelMusic("forest");
    // The number 1 finds Mus_forest_1 and the text "1" finds Mus_1. They are separate elements, so
    // each can play, change its volume and stop without the other.
    audio.default_audioPlayMusic(1);
    EXPECT_TRUE(track("1").playing());
    EXPECT_FALSE(audio.hasMusicSound("1"));
    audio.default_audioPlayMusic("1", 0.5);
    EXPECT_EQ(music("1").volume(), 0.5);

    audio.default_audioPlayMusic(2);
    EXPECT_EQ(speaker.last().mix.volume, 0) << "a track that begins silent waits for a fade";
    audio.audioFadeInMusic(2, 1);
    pass(1.1);
    EXPECT_EQ(track("2").volume(), 1);
    audio.audioFadeOutMusic(2, 1);
    pass(1.1);
    EXPECT_TRUE(track("2").playing());

    audio.audioStopMusic(1);
    EXPECT_FALSE(track("1").playing());
    EXPECT_TRUE(music("1").playing());

    // The level has no track 7, and a fade ends its search there. The play after it goes on to the
    // shared Mus_7.
    audio.audioFadeInMusic(7);
    EXPECT_FALSE(audio.hasMusicSound("7")) << "only a play looks among the shared tracks";
    audio.default_audioPlayMusic(7);
    EXPECT_TRUE(music("7").playing());
    // No class has the number 8, neither in the level nor shared; both calls just have to return.
    audio.default_audioPlayMusic(8);
    audio.audioStopMusic("8");
}

TEST_F(AudioControllerTest, ANewFadeTakesOverFromTheLast) {
    define({"Mus_calm"});
    audio.default_audioPlayMusic("calm");
    // The last moment for it is just before the track would have been stopped.
    for (const double later : {0.1, 0.5, 0.999}) {
        // The stop belongs to the fade out and has to go with it. After 0.1 seconds it would still
        // be due 0.9 seconds into the fade in, which the 1.1 seconds below cover.
        audio.audioFadeOutAndStopMusic("calm", 1);
        pass(later);
        audio.audioFadeInMusic("calm", 1);
        pass(1.1);
        EXPECT_TRUE(music("calm").playing());
        EXPECT_EQ(music("calm").volume(), 1);
    }
}

TEST_F(AudioControllerTest, AFadeStartsATrackOnlyToBeHeard) {
    define({"Mus_calm", "Mus_danger"});
    // calm is known but does not play, and danger isn't known at all. Looking at the list of
    // channels shows that nothing was started even for a moment, which a count of sounding ones
    // would not.
    audio.addMusicSound("calm");
    audio.audioFadeOutMusic("calm");
    audio.audioFadeOutAndStopMusic("calm");
    audio.fadeAndStopMusicSound("danger", 1);
    EXPECT_TRUE(speaker.channels.empty());
    EXPECT_FALSE(audio.hasMusicSound("danger"));
}

TEST_F(AudioControllerTest, TheClosedGateHoldsBackWhatClipsStart) {
    define({"SFX_steps", "Mus_calm", "Mus_danger"});
    // Makes calm known beforehand. That is the difference below: with the gate closed, a fade in
    // still starts calm but not danger, which would have to be looked up first.
    audio.addMusicSound("calm");
    audio.audioPlayCommandsEnabled = false;
    audio.default_audioPlayFX("steps");
    audio.default_audioPlayFXLoop("steps");
    audio.default_audioPlayMusic("calm");
    audio.audioFadeInMusic("danger");
    EXPECT_TRUE(speaker.channels.empty());

    audio.audioFadeInMusic("calm");
    EXPECT_TRUE(music("calm").playing());
    EXPECT_TRUE(audio.playSFXSound("steps")->playing()) << "the game's own sounds pass";
    // The gate holds back starts only, so clips can still stop what plays.
    audio.audioStopMusic("calm");
    audio.audioStopFX("steps");
    EXPECT_EQ(speaker.sounding(), 0);
}

TEST_F(AudioControllerTest, TheSwitchesFadeWhatIsPlaying) {
    define({"SFX_audioOn", "SFX_audioOff", "Mus_calm", "Mus_danger"});
    SoundElement& calm = *audio.playMusicSound("calm");
    audio.setMusicOn(false);
    EXPECT_FALSE(audio.musicOn());
    EXPECT_EQ(calm.mainVolume(), 1);
    // The switch fades the main volume in half a second: 0.2 of 0.5 seconds are two fifths, which
    // leaves 0.6.
    pass(0.2);
    EXPECT_NEAR(calm.mainVolume(), 0.6, 0.001);
    SoundElement& danger = *audio.playMusicSound("danger");
    pass(0.4);
    EXPECT_EQ(calm.mainVolume(), 0);
    EXPECT_EQ(danger.mainVolume(), 0) << "started meanwhile, it follows too";
    EXPECT_TRUE(calm.playing());

    // A quarter of a second brings the volume up to 0.5. Switching off again starts from there and
    // takes the full half second, so after another quarter it is at 0.25, not at 0.
    audio.setMusicOn(true);
    pass(0.25);
    audio.setMusicOn(false);
    pass(0.25);
    EXPECT_NEAR(calm.mainVolume(), 0.25, 0.02) << "back from half-way";

    audio.setSfxOn(false);
    // The sound that confirms switching off starts before the main volume has dropped, so it is
    // heard at its sound volume of 0.5 and fades with the rest. Its counterpart below starts at 0
    // and rises.
    EXPECT_EQ(audio.playSFXSound("audioOff")->realVolume(), 0.5);
    pass(1);
    EXPECT_EQ(audio.getSFXSound("audioOff")->realVolume(), 0);
    audio.stopAllPlayingSFXSounds();
    audio.setSfxOn(true);
    EXPECT_EQ(audio.playSFXSound("audioOn")->realVolume(), 0);
    pass(1);
    EXPECT_EQ(audio.getSFXSound("audioOn")->realVolume(), 0.5);
}

TEST_F(AudioControllerTest, PausesAndResumesEverySoundThatPlays) {
    define({"SFX_steps", "SFX_back", "Mus_calm", "Mus_forest_1"});
    audio.addLevelMusic("forest");
    // Started 59 seconds before the others, so that its minute runs out in the two seconds before
    // the pause. A resume must not bring it back.
    audio.playSFXSound("back");
    pass(59);
    audio.default_audioPlayFX("steps");
    audio.default_audioPlayMusic(1);
    audio.default_audioPlayMusic("calm");
    pass(2); // "back" has ended
    audio.pauseSoundPlaying();
    EXPECT_EQ(speaker.sounding(), 0);
    // The element is already playing, but a new start must not sound through the pause. It counts
    // once among the three that resume: steps, track 1 and calm.
    audio.default_audioPlayFX("steps");
    EXPECT_EQ(speaker.sounding(), 0) << "what a clip starts meanwhile waits";
    pass(5);
    audio.resumeSoundPaused();
    EXPECT_EQ(speaker.sounding(), 3);
    // The music had played for 2 seconds, and the 5 seconds of the pause don't count.
    EXPECT_NEAR(speaker.last().start, 2000, 1);
    EXPECT_FALSE(audio.getSFXSound("back")->playing());
}

TEST_F(AudioControllerTest, ALevelThatIsLeftFadesAway) {
    define({"SFX_steps", "Mus_forest_1", "Mus_forest_2", "Mus_calm"});
    audio.addLevelMusic("forest");
    // Four sounds play from here on: steps once as the level's effect and once as the shared one,
    // calm, and track 1. Clearing the level's effects takes away just the first.
    audio.default_audioPlayFXLoop("steps");
    audio.playSFXSound("steps", true);
    audio.default_audioPlayMusic("calm");
    audio.default_audioPlayMusic(1);
    // The reference stays good while more sounds start, because the speaker keeps its channels
    // behind shared pointers and never drops one.
    const auto& track = speaker.last();

    audio.clearLevelSFXSounds();
    EXPECT_EQ(speaker.sounding(), 3) << "the shared effect sounds on";
    audio.fadeAndStopLevelMusic(0, 1);
    pass(0.5);
    // Half of the fade leaves volume 0.5, times the sound volume of 0.5.
    EXPECT_NEAR(track.mix.volume, 0.25, 0.001);
    pass(0.55);
    EXPECT_FALSE(track.sounding);
    // The level is cleared a little after its music has stopped, so its name is still there at
    // 1.05 seconds and gone at 1.15.
    EXPECT_EQ(audio.levelCodename(), "forest");
    pass(0.1);
    EXPECT_EQ(audio.levelCodename(), "");
    EXPECT_FALSE(audio.stopLevelMusicSound("2", "forest"));
    EXPECT_EQ(speaker.sounding(), 2);
}

TEST_F(AudioControllerTest, ALevelEnteredAgainAtOnceHasItsSounds) {
    define({"SFX_steps", "Mus_forest_1", "Mus_river_1"});
    // Coming back to the same level and going to another one must both outlive the clearing that
    // is still due from the level that was left.
    for (const char* next : {"forest", "river"}) {
        SCOPED_TRACE(next);
        audio.addLevelMusic("forest");
        audio.default_audioPlayMusic(1);
        const auto old = speaker.channels.back();
        audio.fadeAndStopLevelMusic(0, 1);
        pass(0.5);

        audio.setLevelCodename(next);
        audio.addLevelMusic();
        audio.default_audioPlayMusic(1);
        audio.default_audioPlayFXLoop("steps");
        // The old track that still fades, the new track and the effect. The old track is on its
        // own channel, so the new one can start at full volume beside it.
        EXPECT_EQ(speaker.sounding(), 3);
        pass(2);
        EXPECT_FALSE(old->sounding);
        EXPECT_EQ(speaker.sounding(), 2);
        EXPECT_EQ(audio.levelCodename(), next);
        EXPECT_EQ(track("1").volume(), 1);
        // Clears at once, without a fade, so the second round begins in silence.
        audio.clearLevel(next);
        EXPECT_EQ(speaker.sounding(), 0);
    }
}

TEST_F(AudioControllerTest, ATapeEffectWindsTheLoudestTrackOnly) {
    define({"Mus_forest_1", "Mus_forest_2", "Mus_forest_3", "Mus_calm"});
    audio.addLevelMusic("forest");
    audio.default_audioPlayMusic("calm", 0.5);
    pass(4);
    audio.default_audioPlayMusic(1, 0.3);
    audio.default_audioPlayMusic(2);
    audio.default_audioPlayMusic(3, 0);
    pass(30);

    // The limit of 1 picks the loudest track, which is 2 at full volume; calm is at 0.5, track 1
    // at 0.3 and track 3 at 0. Those are paused, while track 2 plays on until the winding starts.
    audio.prepareRewindMusicPlayingLimitedOrPauseInstead(1);
    EXPECT_EQ(speaker.sounding(), 1);
    audio.rewindOnlyPreparedMusicPlaying();
    EXPECT_EQ(speaker.sounding(), 1);
    EXPECT_TRUE(track("2").rwffing());
    pass(1);
    audio.resumeMusicPlaying();
    EXPECT_EQ(speaker.sounding(), 4);
    EXPECT_NEAR(track("1").position(), 30'000, 1);
    EXPECT_NEAR(music("calm").position(), 34'000, 1);
    EXPECT_NEAR(track("2").position(), 26'000, 30) << "a second takes the music back by four";

    // Without a number more than one track is wound: 1 goes from 30 to 34 seconds and 2 from 26
    // back to 30. Track 2 has been wound twice, hence its wider tolerance.
    audio.prepareFastForwardMusicPlayingLimitedOrPauseInstead();
    audio.fastForwardOnlyPreparedMusicPlaying();
    pass(1);
    audio.pauseRewindAndFastForwardMusicPlaying();
    EXPECT_EQ(speaker.sounding(), 0);
    audio.resumeMusicPlaying();
    EXPECT_NEAR(track("1").position(), 34'000, 30);
    EXPECT_NEAR(track("2").position(), 30'000, 60);
}

TEST_F(AudioControllerTest, ATapeIsWoundOnAfterAPause) {
    define({"Mus_calm", "Mus_danger"});
    audio.default_audioPlayMusic("calm");
    audio.default_audioPlayMusic("danger", 0.5);
    pass(30);
    audio.prepareRewindMusicPlayingLimitedOrPauseInstead(1);
    audio.rewindOnlyPreparedMusicPlaying();
    pass(1);
    audio.pauseSoundPlaying();
    EXPECT_EQ(speaker.sounding(), 0);
    pass(5);
    audio.resumeSoundPaused();
    // Just the tape of calm comes back. The preparation had paused danger, and it waits for
    // resumeMusicPlaying.
    EXPECT_EQ(speaker.sounding(), 1);
    pass(1);
    audio.resumeMusicPlaying();
    // Winding goes on from where the pause caught it: 30 seconds less twice four make 22.
    EXPECT_NEAR(music("calm").position(), 22'000, 60) << "two seconds take it back by eight";
}
