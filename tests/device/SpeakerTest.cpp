/*
 * Plays made-up sounds and moves time on by hand in steps of a sixtieth of a second, so nothing
 * depends on the clock. The tests of AnySpeaker run with a recording and with a silent speaker and
 * look at what a channel tells: its position and its end. Those of Recording gather the mixed
 * frames and check what would be heard, at last through a PhoneSpeaker too.
 */
#include "device/Speaker.h"
#include "Recording.h"
#include "device/PhoneSpeaker.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

namespace {

std::shared_ptr<const Sound> sound(double seconds) {
    return recording(wanderingTone(seconds));
}

// Encoding changes the frames a little, so an exact comparison needs the decoded ones and not the
// tone they were made from.
std::vector<SoundFrame> decoded(const Sound& sound) {
    std::vector<SoundFrame> frames(std::size_t(sound.frames()));
    sound.read(0, frames.data(), frames.size());
    return frames;
}

// Rounds to whole steps: 0.55 seconds are 33. Without rounding, a product just below a whole
// number would lose a step.
void advance(Speaker& speaker, double seconds) {
    for (int frame = 0; frame < std::lround(seconds * 60); ++frame) speaker.advance(1 / 60.0);
}

} // namespace

// What the game can tell of its sounds is the same whether they are heard or not.
class AnySpeaker : public testing::TestWithParam<bool> {
protected:
    // The frames of the recording speaker are thrown away here; only its channels are looked at.
    std::unique_ptr<Speaker> speaker = GetParam() ? recordingSpeaker([](auto) {}) : silentSpeaker();
};

INSTANTIATE_TEST_SUITE_P(Speakers, AnySpeaker, testing::Bool(),
                         [](const auto& info) { return info.param ? "recording" : "silent"; });

TEST_P(AnySpeaker, CountsPositionRepeatsAndTheEnd) {
    int ends = 0;
    // Two repeats make three passes, the first from 250 milliseconds. They last 750 + 1000 + 1000
    // = 2750 milliseconds. After 0.5 + 0.5 + 1.7 seconds 50 are left, so the position is 950, and
    // the next 0.1 seconds bring the only end.
    const auto channel = speaker->play(sound(1), 250, 2, {});
    channel->onEnd = [&] { ++ends; };
    EXPECT_NEAR(channel->position(), 250, 1);
    advance(*speaker, 0.5);
    EXPECT_NEAR(channel->position(), 750, 1);
    advance(*speaker, 0.5);
    EXPECT_NEAR(channel->position(), 250, 1);
    advance(*speaker, 1.7);
    EXPECT_NEAR(channel->position(), 950, 1);
    EXPECT_EQ(ends, 0);
    advance(*speaker, 0.1);
    EXPECT_EQ(ends, 1);
    advance(*speaker, 1);
    EXPECT_EQ(ends, 1);
    // After its end a channel stays at the end of the sound.
    EXPECT_NEAR(channel->position(), 1000, 0.1);
}

TEST_P(AnySpeaker, AStoppedChannelKeepsItsPlaceAndReportsNoEnd) {
    const auto channel = speaker->play(sound(0.5), 0, 0, {});
    channel->onEnd = [] { FAIL(); };
    advance(*speaker, 0.2);
    channel->stop();
    advance(*speaker, 1);
    EXPECT_NEAR(channel->position(), 200, 1);
}

TEST_P(AnySpeaker, AnEndMayStopReleaseAndStartSounds) {
    const auto effect = sound(0.2);
    auto first = speaker->play(effect, 0, 0, {});
    const auto second = speaker->play(effect, 0, 0, {});
    std::shared_ptr<SoundChannel> next;
    // Both sounds end in the same step. The first is reported first and stops the second, which
    // must then keep quiet.
    first->onEnd = [&] {
        second->stop();
        next = speaker->play(effect, 0, 0, {});
        // Gives up the test's hold on the channel while its own callback runs, so the speaker has
        // to keep it alive until the callback is over.
        first.reset();
    };
    second->onEnd = [] { FAIL() << "was stopped in the same moment"; };
    advance(*speaker, 0.3);
    ASSERT_TRUE(next);
    EXPECT_FALSE(first);
    advance(*speaker, 0.3);
    // The new sound had 0.1 seconds of the first advance and needs 0.1 more, so by now it has
    // ended at its full length.
    EXPECT_NEAR(next->position(), 200, 0.1);
}

TEST_P(AnySpeaker, AsksAGeneratorAtTheRightPaceUntilItRunsDry) {
    std::size_t left = soundFramesPerSecond, asked = 0;
    bool ended = false;
    const auto channel = speaker->play(
        [&](std::span<SoundFrame> out) {
            // Giving fewer frames than asked for says that the generator has run dry.
            const std::size_t count = std::min(left, out.size());
            left -= count;
            asked += count;
            return count;
        },
        {});
    channel->onEnd = [&] { ended = true; };
    advance(*speaker, 0.4);
    // The speaker may ask ahead, here for up to half a second, but it mustn't fall behind. The
    // position counts what was played, not what was asked for.
    EXPECT_GE(asked, 0.39 * soundFramesPerSecond);
    EXPECT_LE(asked, 0.9 * soundFramesPerSecond);
    EXPECT_NEAR(channel->position(), 400, 1);
    EXPECT_FALSE(ended);
    advance(*speaker, 0.7);
    EXPECT_TRUE(ended);
    EXPECT_EQ(left, 0u);
}

TEST_P(AnySpeaker, HasALimitedNumberOfChannels) {
    const auto effect = sound(0.2);
    // The channels are let go of at once and still hold their places until their sounds end. When
    // no place is free, play gives null; the bound of 1000 ends the loop if that never happens.
    int started = 0;
    while (started < 1000 && speaker->play(effect, 0, 0, {})) ++started;
    EXPECT_EQ(started, 32);
    advance(*speaker, 0.3);
    EXPECT_TRUE(speaker->play(effect, 0, 0, {}));
}

TEST_P(AnySpeaker, AChannelMayOutliveIt) {
    const auto channel = speaker->play(sound(0.5), 0, 0, {});
    advance(*speaker, 0.1);
    // From here on the channel has no speaker, yet its calls must still work and its place is
    // kept.
    speaker.reset();
    channel->setMix({});
    channel->stop();
    EXPECT_GE(channel->position(), 99);
}

class Recording : public testing::Test {
protected:
    // Declared before the speaker that writes into it, so it's there first and goes last.
    std::vector<SoundFrame> heard;
    std::unique_ptr<Speaker> speaker = recordingSpeaker([this](std::span<const SoundFrame> frames) {
        heard.insert(heard.end(), frames.begin(), frames.end());
    });
};

TEST_F(Recording, IsExactToTheSampleAcrossRepeats) {
    const auto tone = sound(0.7);
    const auto expected = decoded(*tone);
    advance(*speaker, 0.1);
    speaker->play(tone, 0, 2, {});
    advance(*speaker, 2.3);
    // 2.4 seconds at 44100 frames. The first 4410 are from before the sound began; then come three
    // passes of 0.7 seconds and silence.
    ASSERT_EQ(heard.size(), 105840u);
    for (std::size_t i = 0; i < heard.size() - 4410; ++i) {
        const SoundFrame wanted =
            i < 3 * expected.size() ? expected[i % expected.size()] : SoundFrame{};
        ASSERT_NEAR(heard[4410 + i].left, wanted.left, 1e-5) << i;
        ASSERT_NEAR(heard[4410 + i].right, wanted.right, 1e-5) << i;
    }
}

TEST_F(Recording, HearsVolumeAndPanWithinAFrame) {
    const auto channel = speaker->play(
        [](std::span<SoundFrame> out) {
            std::ranges::fill(out, SoundFrame{0.5, 0.5});
            return out.size();
        },
        {});
    const struct {
        SoundMix mix;
        SoundFrame result;
    } cases[] = {{{1, 0}, {0.5, 0.5}}, {{0.5, 0}, {0.25, 0.25}}, {{1, 1}, {0, 0.5}},
                 {{1, -1}, {0.5, 0}},  {{0, 0}, {0, 0}},         {{1, 0}, {0.5, 0.5}}};
    for (const auto& [mix, result] : cases) {
        channel->setMix(mix);
        // The change may be spread over some frames, so only the last frame after two steps is
        // compared.
        advance(*speaker, 2 / 60.0);
        EXPECT_NEAR(heard.back().left, result.left, 1e-3);
        EXPECT_NEAR(heard.back().right, result.right, 1e-3);
    }
}

TEST_F(Recording, NeverClicks) {
    const auto channel = speaker->play(
        [](std::span<SoundFrame> out) {
            std::ranges::fill(out, SoundFrame{0.5, 0.5});
            return out.size();
        },
        {});
    advance(*speaker, 0.1);
    channel->stop();
    advance(*speaker, 0.1);
    EXPECT_EQ(heard.back().left, 0);
    // The sound stops at 0.5. With less than 0.05 from one frame to the next, it has to fade over
    // more than ten frames.
    for (std::size_t i = 1; i < heard.size(); ++i)
        ASSERT_LT(std::abs(heard[i].left - heard[i - 1].left), 0.05) << i;
}

TEST_F(Recording, OfAPhoneIsLateInAllThatGoesWithAPicture) {
    // The phone takes the speaker over, so the fixture's pointer is empty from here on. The frames
    // still arrive in heard.
    PhoneSpeaker phone(std::move(speaker));
    const auto heardWithin = [&](double seconds) {
        heard.clear();
        advance(phone, seconds);
        return std::ranges::any_of(heard, [](SoundFrame frame) { return frame.left != 0; });
    };
    const auto brief = phone.play(sound(1), 0, 0, {.withPicture = true});
    brief->onEnd = [] { FAIL(); };
    EXPECT_FALSE(heardWithin(0.05));
    // Stopped after 50 milliseconds, before anything was heard. The stop is late as well, so those
    // 50 milliseconds are still played, and the position tells 50.
    brief->stop();
    EXPECT_FALSE(heardWithin(0.05));
    EXPECT_TRUE(heardWithin(0.1)) << "though it was stopped before it began";
    EXPECT_FALSE(heardWithin(1));
    EXPECT_NEAR(brief->position(), 50, 1);

    int ends = 0;
    const auto muted = phone.play(sound(0.5), 0, 0, {.withPicture = true});
    muted->setMix({.volume = 0});
    muted->onEnd = [&] { ++ends; };
    // The end is late too: a sound of 0.5 seconds hasn't ended after 0.55 but has after 0.65.
    EXPECT_FALSE(heardWithin(0.55));
    EXPECT_EQ(ends, 0);
    advance(phone, 0.1);
    EXPECT_EQ(ends, 1);

    // Without a picture to go with, it's heard in the very first step.
    phone.play(sound(1), 0, 0, {});
    EXPECT_TRUE(heardWithin(1 / 60.0));
}
