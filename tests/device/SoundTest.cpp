/*
 * Encodes tones made up by the helpers and decodes them again through Sound. Vorbis loses a
 * little, so decoded frames are compared loosely with the tone but closely with each other. Other
 * tests give Sound broken or unfit files and check whether it throws or plays silence.
 */
#include "Recording.h"
#include "data/DataError.h"

#include <gtest/gtest.h>

namespace {

// The result is cut to the number of frames that the sound really gave, so reading past the end
// gives a shorter vector.
std::vector<SoundFrame> read(const Sound& sound, std::int64_t first, std::size_t count) {
    std::vector<SoundFrame> frames(count);
    frames.resize(sound.read(first, frames.data(), count));
    return frames;
}

} // namespace

TEST(Sound, ReadsTheSameFramesFromAnyPlace) {
    for (const int channels : {1, 2}) {
        // Even the shortest has 4410 frames, enough for the look at frame 2000 below.
        for (const double seconds : {0.1, 0.7, 9.0}) {
            SCOPED_TRACE(seconds);
            const auto made = wanderingTone(seconds);
            const Sound sound(encode(made, channels));
            ASSERT_EQ(sound.frames(), std::int64_t(made.size()));
            // One frame lasts about 0.023 milliseconds, so this allows for an error of one frame.
            EXPECT_NEAR(sound.milliseconds(), seconds * 1000, 0.03);

            // Asks for ten frames too many; they must be left out, not filled up.
            const auto whole = read(sound, 0, made.size() + 10);
            ASSERT_EQ(whole.size(), made.size());
            EXPECT_NEAR(whole[2000].left, made[2000].left, 0.05);
            // A file with one channel holds the left side only and plays it on both.
            EXPECT_NEAR(whole[2000].right, channels == 1 ? made[2000].left : made[2000].right,
                        0.05);

            for (std::size_t step = 0; step < 200; ++step) {
                // Jumps to and fro: with 4410 frames the places are 0, 3509, 2608, 1707 and so on.
                // Near the end fewer than 300 frames are left.
                const std::size_t first = step * 7919 % made.size();
                const auto part = read(sound, std::int64_t(first), 300);
                ASSERT_EQ(part.size(), std::min<std::size_t>(300, made.size() - first));
                for (std::size_t i = 0; i < part.size(); i += 50) {
                    ASSERT_NEAR(part[i].left, whole[first + i].left, 1e-4) << "frame " << first + i;
                    ASSERT_NEAR(part[i].right, whole[first + i].right, 1e-4);
                }
            }
        }
    }
}

TEST(Sound, RefusesWhatItCannotPlay) {
    const auto tone = wanderingTone(0.2);
    const Bytes good = encode(tone);
    // Nothing at all, a file cut off after thirty bytes, one without the first byte of its Ogg
    // mark, and one with another rate than the game's, which isn't converted.
    EXPECT_THROW(Sound{Bytes()}, DataError);
    EXPECT_THROW(Sound{good.slice(0, 30)}, DataError);
    EXPECT_THROW(Sound{good.slice(1, good.size())}, DataError);
    EXPECT_THROW(Sound{encode(tone, 2, 22050)}, DataError);
}

TEST(Sound, ReadsDamagedPartsAsSilence) {
    const Bytes good = encode(wanderingTone(5));
    std::vector<std::uint8_t> bytes(good.begin(), good.end());
    // Only the first 60 and the last 5000 bytes stay as they were. That must be enough to open the
    // sound.
    std::fill(bytes.begin() + 60, bytes.end() - 5000, std::uint8_t{0});
    const Sound sound{Bytes(std::move(bytes))};
    const auto frames = read(sound, 0, 1000);
    // The damaged frames still count, so the read comes back full and time in the sound goes on.
    ASSERT_EQ(frames.size(), 1000u);
    EXPECT_EQ(frames[500].left, 0);
}
