/*
 * Gives cue commands by name, as a clip would, and checks what arrives at a TestSpeaker.
 * addAudioCommands fills the command table of the ClassSpace, and Audio::controller is set before
 * the first cue and reset at the end, because it points to a local. Time moves the tweens but not
 * the speaker, so fades run while no sound ends by itself.
 */
#include "audio/AudioCommands.h"

#include "Recording.h"
#include "TestSpeaker.h"
#include "audio/Audio.h"

#include <gtest/gtest.h>

TEST(AudioCommands, DoWhatCuesSay) {
    TestSpeaker speaker;
    Tweens tweens;
    ClassSpace classes;
    AudioController audio(classes, speaker, tweens);
    Audio::controller = &audio;
    for (const char* name : {"SFX_steps", "Mus_calm", "Mus_forest_1"})
        classes.define(name, minuteOfSilence());
    audio.addLevelMusic("forest");
    addAudioCommands(classes);

    Clip clip;
    const auto give = [&](const char* command, std::vector<Value> arguments) {
        classes.commands.at(command)(clip, arguments);
    };
    const auto pass = [&](double seconds) {
        for (int i = 0; i < 10; ++i) tweens.advance(seconds / 10);
    };

    give("playFX", {"steps", 0.25, -1});
    EXPECT_EQ(speaker.last().mix.volume, 0.25);
    EXPECT_EQ(speaker.last().mix.pan, -1);
    give("playFXLoop", {"steps"});
    EXPECT_EQ(speaker.last().repeats, Audio::INFINITE_LOOPS);
    // A cue without a volume keeps the last one, here the 0.25 from playFX.
    EXPECT_EQ(speaker.last().mix.volume, 0.25);
    give("playFXLoop", {"steps", 1, 2, 0.5});
    EXPECT_EQ(speaker.last().repeats, 2u);
    EXPECT_EQ(speaker.last().mix.pan, 0.5);
    give("fadeFX", {"steps", 0});
    pass(0.5);
    EXPECT_NEAR(speaker.last().mix.volume, 0.5, 0.01);
    give("stopFX", {"steps"});
    EXPECT_EQ(speaker.sounding(), 0);

    // The number 1 means Mus_forest_1, whose sound volume of 0.5 times the cue's 0.5 gives 0.25.
    give("playMusic", {1, 0.5, 0});
    EXPECT_EQ(speaker.last().repeats, 0u);
    EXPECT_EQ(speaker.last().mix.volume, 0.25);
    give("stopMusic", {1.0});
    EXPECT_EQ(speaker.sounding(), 0);

    give("playMusic", {"calm"});
    SoundElement& calm = *audio.getMusicSound("calm");
    struct Case {
        const char* command;
        std::vector<Value> arguments;
        double seconds, volume;
        bool playing;
    };
    // The order counts, for each row starts at the volume the row before it left: 1 to 0.5, to 1,
    // to 0, to 1, to 0.
    const Case fades[] = {
        {"fadeMusic", {"calm", 0.5}, 1, 0.5, true},
        {"fadeInMusic", {"calm"}, 3, 1, true},
        {"fadeOutMusic", {"calm"}, 3, 0, true},
        {"fadeInMusic", {"calm", 0.5}, 0.5, 1, true},
        {"fadeOutAndStopMusic", {"calm"}, 3, 0, false},
    };
    for (const Case& each : fades) {
        SCOPED_TRACE(each.command);
        const double before = calm.volume();
        give(each.command, each.arguments);
        pass(each.seconds / 2);
        EXPECT_NEAR(calm.volume(), (before + each.volume) / 2, 0.001);
        EXPECT_TRUE(calm.playing());
        // Slightly more than the other half, so that rounding in the ten steps can't leave the
        // fade just short of its end.
        pass(each.seconds * 0.51);
        EXPECT_EQ(calm.volume(), each.volume);
        EXPECT_EQ(calm.playing(), each.playing);
    }

    give("playFX", {}); // a cue that names nothing
    give("playMusic", {});
    EXPECT_EQ(speaker.sounding(), 0);
    Audio::controller = nullptr;
}
