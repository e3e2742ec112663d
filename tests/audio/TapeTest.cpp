/*
 * Checks winding frame by frame, by calling the generator that a SoundElement gives to the speaker
 * and comparing its output with frames read from the same Sound. A test starts the element, moves
 * its channel to a place on the tape and winds from there. The tape is read in blocks of 4096
 * frames, of which every second one is heard, and it goes round at both ends. What is wound
 * decides where a later resume starts, so the helper also moves the channel's time along.
 */
#include "Recording.h"
#include "TestSpeaker.h"
#include "audio/SoundElement.h"

#include <gtest/gtest.h>

namespace {

// Every frame of a noisy ramp differs from the others.
std::shared_ptr<const Sound> ramp(std::size_t frames) {
    std::vector<SoundFrame> ramp(frames);
    for (std::size_t i = 0; i < frames; ++i) {
        // The noise runs through 1000 different values from 0 to 0.0999, and the height stays
        // below 0.8, so their sum never reaches 1 and isn't clipped.
        const float noise = (i * 7919 % 1000) / 10000.f;
        const float height = 0.8f * i / frames;
        ramp[i] = {height + noise, noise - height};
    }
    return recording(ramp);
}

struct Tape : testing::Test {
    const std::shared_ptr<const Sound> sound = ramp(100'000);
    // Whole blocks only, then halved: 24 blocks are 98,304 frames, which gives 49,152.
    const std::int64_t length = 100'000 / 4096 * 4096 / 2;
    TestSpeaker speaker;
    SoundElement element{"bells", sound, speaker, 0.5};

    // A place stands for its share of the whole duration, so the 49,152 places cover all the
    // milliseconds of the sound.
    double millisecondsOf(double place) const { return sound->milliseconds() * place / length; }

    // Plays the element until a place on the tape.
    void playTo(std::int64_t place) {
        element.play(true);
        // Half a frame further, so that a rounding error on the way through milliseconds can't
        // land on the frame before.
        speaker.last().at = millisecondsOf(place + 0.5);
    }

    // What a tape sounds that is wound over the frames from `first` on.
    void expectWound(Winding winding, std::int64_t first, std::size_t count) {
        // Half as many frames are heard as the block holds.
        std::vector<SoundFrame> block(count), heard(count / 2);
        ASSERT_EQ(sound->read(first, block.data(), count), count);
        // Asked for in pieces that don't fit the blocks.
        for (std::size_t i = 0; i < heard.size();) {
            // For a block of 4096 the 2048 heard frames are asked for as 1000, 1000 and 48, so the
            // generator has to keep its place between calls.
            const auto piece = std::min<std::size_t>(1000, heard.size() - i);
            ASSERT_EQ(speaker.last().generator({&heard[i], piece}), piece);
            i += piece;
        }
        // The generator is called directly and not by advance, so the time of the channel has to
        // be moved by hand, at 44.1 frames per millisecond.
        speaker.last().at += heard.size() / 44.1;
        for (std::size_t i = 0; i < heard.size(); ++i) {
            // Back starts with the last frame of the block, 4095, 4093 and so on down to 1;
            // forward takes 0, 2 and so on up to 4094.
            const SoundFrame& frame =
                winding == Winding::Back ? block[count - 1 - 2 * i] : block[2 * i];
            ASSERT_EQ(heard[i].left, frame.left) << "frame " << i << " from " << first;
            ASSERT_EQ(heard[i].right, frame.right) << "frame " << i << " from " << first;
        }
    }
};

} // namespace

TEST_F(Tape, IsWoundBackBlockByBlockAndRoundItsBeginning) {
    playTo(5000);
    element.reverse();
    EXPECT_TRUE(element.rwffing() && element.paused() && element.playing());
    EXPECT_EQ(speaker.sounding(), 1);
    expectWound(Winding::Back, 5000, 4096);
    expectWound(Winding::Back, 904, 4096);
    // 904 less 4096 is below zero, so the length is added: the block starts at 45,960. The resume
    // is one more block back, at 41,864.
    expectWound(Winding::Back, 904 - 4096 + length, 4096);

    element.resume();
    EXPECT_FALSE(element.rwffing() || element.paused());
    EXPECT_NEAR(speaker.last().start, millisecondsOf(904 - 2 * 4096 + length), 0.001);
    EXPECT_EQ(speaker.sounding(), 1);
}

TEST_F(Tape, IsWoundForwardAndRoundItsEnd) {
    playTo(length - 4096);
    element.fastForward();
    expectWound(Winding::Forward, length - 4096, 4096);
    // The block that starts right at the length is still read, in place of the one at 0; the next
    // one then starts at 4096.
    expectWound(Winding::Forward, length, 4096);
    expectWound(Winding::Forward, 4096, 4096);

    element.rwffStop();
    EXPECT_TRUE(element.paused());
    EXPECT_EQ(speaker.sounding(), 0);
    // Another pause must not overwrite the place that the winding reached.
    element.pause();
    element.resume();
    EXPECT_NEAR(speaker.last().start, millisecondsOf(2 * 4096), 0.001);
}

TEST_F(Tape, BeginsWithWhatWasPrepared) {
    for (const Winding winding : {Winding::Back, Winding::Forward}) {
        const bool back = winding == Winding::Back;
        playTo(20'000);
        back ? element.prepareReverseBuffer() : element.prepareFastForwardBuffer();
        EXPECT_FALSE(element.rwffing());
        // Between preparing and starting, the sound plays on by 400 frames.
        speaker.last().at = millisecondsOf(20'400.5); // a frame of the game later
        back ? element.reverseIfPreparedBuffer() : element.fastForwardIfPreparedBuffer();
        // The prepared 8192 frames come first, from the place of the preparation. What follows is
        // counted from the place of the start: 12,208 going back and 28,592 going forward.
        expectWound(winding, 20'000, 8192);
        expectWound(winding, 20'400 + (back ? -8192 : 8192), 4096);
        element.stop();
    }
}

TEST_F(Tape, OnlyPausesWhenNothingWasPrepared) {
    playTo(5000);
    element.prepareReverseBuffer();
    element.resume(); // the winding was called off
    element.reverseIfPreparedBuffer();
    EXPECT_TRUE(element.paused());
    EXPECT_FALSE(element.rwffing());
}

TEST_F(Tape, HasAVolumeOfItsOwn) {
    element.setVolume(0);
    element.setMainVolume(0.5);
    element.setPan(1);
    playTo(5000);
    element.reverse();
    // Sound volume, main volume and the 0.6 of the tape make 0.15. The element's own volume of 0
    // and its pan play no part.
    EXPECT_DOUBLE_EQ(speaker.last().mix.volume, 0.5 * 0.5 * 0.6);
    EXPECT_EQ(speaker.last().mix.pan, 0);
    element.setMainVolume(0);
    EXPECT_EQ(speaker.last().mix.volume, 0) << "it follows the switch";
}

TEST_F(Tape, LeavesNothingBehindInAStoppedSound) {
    playTo(5000);
    element.reverse();
    element.stop();
    EXPECT_EQ(speaker.sounding(), 0);
    element.play(true);
    // A place unlike the one the tape had, so a leftover of the winding would show in the next
    // resume.
    speaker.last().at = 300;
    element.pause();
    element.resume();
    EXPECT_EQ(speaker.last().start, 300);
}

TEST_F(Tape, WindsTheShortestSounds) {
    // Less than one block, one block with a rest, and two blocks with a rest.
    for (const std::size_t frames : {1000, 5000, 9000}) {
        SoundElement blip("blip", ramp(frames), speaker);
        for (const Winding winding : {Winding::Back, Winding::Forward}) {
            blip.play(true);
            winding == Winding::Back ? blip.reverse() : blip.fastForward();
            // Needs 60,000 frames of tape, many times round even for the longest, and the
            // generator has to fill it completely.
            std::vector<SoundFrame> heard(30'000);
            EXPECT_EQ(speaker.last().generator(heard), heard.size());
            blip.resume();
            EXPECT_GE(speaker.last().start, 0);
            // One millisecond of slack beyond the end of the recording.
            EXPECT_LE(speaker.last().start, frames / 44.1 + 1);
        }
    }
}
