/*
 * Checks a single SoundElement against a TestSpeaker: how its start arguments become a start and a
 * number of repeats, how its volumes combine, and how it keeps its place and state through pause,
 * stop and clear. The element has state of its own beside the channel, so it can count as playing
 * while nothing sounds. A pause ends the channel and a resume starts a new one, which is why the
 * tests look at the last channel after each step.
 */
#include "audio/SoundElement.h"

#include "Recording.h"
#include "TestSpeaker.h"

#include <gtest/gtest.h>

namespace {

constexpr unsigned ENDLESS = SoundElement::INFINITE_LOOPS;

struct SoundElementTest : testing::Test {
    TestSpeaker speaker;
    SoundElement element{"bells", minuteOfSilence(), speaker, 0.5};
};

} // namespace

TEST_F(SoundElementTest, SoundsAsOftenAsItsStartSays) {
    struct Case {
        const char* what;
        bool sync, loop;
        unsigned numLoops;
        double startTime;
        unsigned repeats;
        bool looping;
    };
    // A count of repeats holds only for a start at 0. Part-way, a loop of 5 plays just to the end,
    // and only an endless one goes on. A part-way start in step loops even if no loop is asked
    // for.
    const Case cases[] = {
        {"once", false, false, ENDLESS, 0, 0, false},
        {"a loop of no repeats", false, true, 0, 0, 0, false},
        {"a counted loop", false, true, 5, 0, 5, false},
        {"until stopped", false, true, ENDLESS, 0, ENDLESS, true},
        {"part-way once", false, false, ENDLESS, 35000, 0, false},
        {"part-way, a counted loop", false, true, 5, 35000, 0, false},
        {"part-way until stopped", false, true, ENDLESS, 35000, ENDLESS, true},
        {"in step from the beginning", true, false, ENDLESS, 0, 0, false},
        {"in step part-way", true, false, ENDLESS, 35000, ENDLESS, true},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        element.sync = each.sync;
        element.play(each.loop, each.numLoops, each.startTime);
        EXPECT_EQ(speaker.last().start, each.startTime);
        EXPECT_EQ(speaker.last().repeats, each.repeats);
        EXPECT_EQ(element.looping(), each.looping);
        EXPECT_EQ(speaker.sounding(), 1) << "the start before this one is cut";
        // Seven minutes outlast the longest counted case, which is one minute and five repeats, so
        // only what loops until stopped still plays.
        for (int i = 0; i < 7; ++i) speaker.advance(60);
        EXPECT_EQ(element.playing(), each.looping);
    }
}

TEST_F(SoundElementTest, IsAsLoudAsItsThreeVolumesTogether) {
    element.setVolume(0.5);
    element.setPan(-1);
    element.play(false);
    // 0.5 from the constructor times 0.5 from setVolume. The main volume then halves it to 0.125,
    // and a sound volume of 1 doubles that to 0.25.
    EXPECT_EQ(speaker.last().mix.volume, 0.25);
    EXPECT_EQ(speaker.last().mix.pan, -1);

    element.setMainVolume(0.5);
    EXPECT_EQ(speaker.last().mix.volume, 0.125);
    element.setSoundVolume(1);
    element.setPan(1);
    EXPECT_EQ(speaker.last().mix.volume, 0.25);
    EXPECT_EQ(speaker.last().mix.pan, 1);
    element.setMainVolume(0);
    // Silence by volume is not a stop; the sound runs on unheard.
    EXPECT_TRUE(element.playing());
}

TEST_F(SoundElementTest, GoesOnFromWhereItWasPaused) {
    for (const bool loop : {false, true}) {
        element.play(loop);
        speaker.advance(12);
        element.pause();
        EXPECT_EQ(speaker.sounding(), 0);
        EXPECT_TRUE(element.playing() && element.paused());
        speaker.advance(5);
        // A second pause must not replace the kept place, which is still 12 seconds although the
        // speaker has moved on.
        element.pause();
        element.resume();
        EXPECT_FALSE(element.paused());
        EXPECT_EQ(speaker.last().start, 12000);
        // 12 and 50 seconds pass the end of the minute, so the single play ends while the loop
        // goes on.
        speaker.advance(50);
        EXPECT_EQ(element.playing(), loop);
    }
    element.stop();
    element.pause();
    element.resume();
    EXPECT_EQ(speaker.sounding(), 0) << "what does not play can't be resumed";
}

TEST_F(SoundElementTest, PlaysUnheardWhenNoChannelIsFree) {
    // The speaker now returns no channel. The element has to do without one in each call below and
    // still count as playing until it is stopped.
    speaker.full = true;
    element.play(false);
    element.setVolume(0.5);
    EXPECT_TRUE(element.playing());
    EXPECT_EQ(element.position(), 0);
    element.stop();
    EXPECT_FALSE(element.playing());

    speaker.full = false;
    element.play(false);
    EXPECT_EQ(speaker.sounding(), 1);
}

TEST_F(SoundElementTest, IgnoresEverythingOnceCleared) {
    Tweens tweens;
    double volume = 1;
    element.tween = tweens.move(property(volume), 0, 1);
    element.play(true);
    // A stop leaves the tween running, while clear ends both the sound and the tween.
    element.stop();
    EXPECT_TRUE(element.tween->running());

    element.play(true);
    element.clear();
    EXPECT_FALSE(element.tween->running());
    // After clear each of these calls must do nothing, a second clear included.
    element.setVolume(1);
    element.play(true);
    element.pause();
    element.prepareReverseBuffer();
    element.reverse();
    element.resume();
    element.clear();
    EXPECT_EQ(speaker.sounding(), 0);
    EXPECT_FALSE(element.playing());
}
