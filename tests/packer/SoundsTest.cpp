/*
 * Checks the way from the text of a sound to what is heard. The Score tests stop halfway: they
 * read a text with ScoreReader and compare the notes, written out as a line, or the message of the
 * error. The OrchestraTest ones go on to the encoded sound, decode it again and measure its frames
 * for loudness, silence and jumps. Both use the same small vocabulary, which has to be known
 * before a text that names its instruments and gestures.
 */
#include "data/DataError.h"
#include "device/Sound.h"
#include "tools/packer/sound/Orchestra.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <span>

namespace {

DataNode text(const std::string& content) {
    return DataNode::read(content, "sounds");
}

// Has to stay below text(), which it calls, and above what uses it. The wood and the flute have
// c5, which is 72, as their own pitch, and the expected numbers below count from there.
const DataNode vocabulary = text("instrument wood Woodblock c5 5\n"
                                 "instrument flute Flute c5 1\n"
                                 "instrument pad \"Warm Pad\" c4 4\n"
                                 "gesture knock 50\n"
                                 "\twood x x-5\n"
                                 "tune call\n"
                                 "\te5 - d5 c5\n");

// A new reader for each text, so that nothing is left over from the last one. What the vocabulary
// gives is dropped; reading it is what makes the names known to the second read.
std::vector<Score> read(const std::string& content) {
    ScoreReader reader;
    reader.read(vocabulary);
    return reader.read(text(content));
}

// What sounds when: "500 c5" would be "500:72", a glide "500:72>74".
std::string notes(const Score& score) {
    std::string line;
    for (const Note& note : score.notes) {
        // Starts are kept in seconds and shown in rounded milliseconds, so that small errors of
        // floating point don't matter.
        line += (line.empty() ? "" : " ") + std::to_string(std::lround(1000 * note.start)) + ":";
        for (const double pitch : note.pitches)
            line += (pitch == note.pitches.front() ? "" : ">") + std::to_string(std::lround(pitch));
    }
    return line;
}

std::string errorOf(const std::string& content) {
    try {
        read(content);
    } catch (const DataError& error) {
        return error.what();
    }
    return "none";
}

TEST(Score, writesNotesAsWords) {
    // A word lasts 100 ms here. An underscore divides it and *2 plays its part twice, so c5_e5*2
    // becomes four notes of 25 ms. A gesture keeps its own 50 ms: in "knock . x+2" it begins at
    // 100 with 72 + 2 and goes on at 150 with 72 + 2 - 5 = 69. In the tune, steps go along the
    // scale and pitch by semitones: e5 goes down two steps to c5 and up 12 to 84.
    const std::pair<const char*, const char*> cases[] = {
        {"flute c5 . fs4 eb4", "0:72 200:66 300:63"},
        {"flute c5 - - d5", "0:72 300:74"},
        {"flute c5/e5 g5>c6>e6", "0:72 0:76 100:79>84>88"},
        {"flute c5_d5 c5_e5*2 c5", "0:72 50:74 100:72 125:76 150:72 175:76 200:72"},
        {"wood x x-3 x+12", "0:72 100:69 200:84"},
        {"knock . x+2", "100:74 150:69"},
        {"flute call", "0:76 200:74 300:72"},
        {"flute call\n\t\tsteps -2\n\t\tpitch 12", "0:84 200:83 300:81"},
        {"flute c5 d5\n\t\trepeat 2", "0:72 100:74 200:72 300:74"},
    };
    for (const auto& [line, expected] : cases)
        EXPECT_EQ(notes(read("a\n\t" + std::string(line)).front()), expected) << line;
}

TEST(Score, accompaniesTheChordsUntilTheyEnd) {
    // Four words of half a second make two bars, the second shared by F and G. The flute's single
    // bar is repeated over both: r gives the root, 72 and then 77, and 2 the second tone from c5
    // upwards, 76 in C and 79 in G. The pad is held back to the second bar and so begins at 1000.
    const Score music = read("music a\n"
                             "\tloop\n"
                             "\ttempo 120 1 2\n" // a word takes half a second
                             "\tchords C F_G\n"
                             "\tflute r 2\n"
                             "\tpad c4 d4\n"
                             "\t\tbars 2 2\n")
                            .front();
    EXPECT_EQ(music.name, "Mus_a");
    EXPECT_EQ(music.length, 2);
    // From the flute's own pitch, c5, upwards the tones of G are d5, g5 and b5.
    EXPECT_EQ(notes(music), "0:72 500:76 1000:77 1500:79 1000:60 1500:62");
}

TEST(Score, givesAFamilyItsTakes) {
    // The takes are handed out in order: step2 stays at 72, step3 gets 72 + 2 and step4 gets 72 -
    // 1.
    const std::vector<Score> steps = read("step2..4 50\n\ttakes 0 2 -1\n\twood x\n");
    ASSERT_EQ(steps.size(), 3U);
    EXPECT_EQ(steps[0].name, "SFX_step2");
    EXPECT_EQ(steps[2].name, "SFX_step4");
    EXPECT_EQ(notes(steps[1]), "0:74");
    EXPECT_EQ(notes(steps[2]), "0:71");
}

TEST(Score, namesTheLineOfAMistake) {
    const std::pair<const char*, const char*> cases[] = {
        {"a\n\tflute h5", "sounds:2: expected a note, not h5"},
        {"a\n\tflute c5\n\tviolin c5", "sounds:3: expected an instrument, a gesture or a setting"},
        {"a\n\tflute\n\t\tc5 d5\n\t\tc5 c", "sounds:4: expected a note, not c"},
        {"a\n\tflute . -", "sounds:2: expected a note before -"},
        {"a\n\tflute c5*0", "sounds:2: expected how many times"},
        {"a\n\tflute\n", "sounds:2: expected notes"},
        {"a\n\tknock c5\n", "sounds:2: expected a note, not c5"},
        {"a\n\tpan left\n", "sounds:2: expected a number"},
        {"music a\n\tflute c5\n", "sounds:2: expected a tempo before the notes"},
        {"a2..1\n\tflute c5", "sounds:1: expected a family"},
        {"music a\n\ttempo 100 1 4\n\tchords C H",
         "sounds:3: expected a chord such as C or Am, not H"},
        {"music a\n\ttempo 100 1 4\n\tchords C\n\tflute c5 d5 | c5",
         "sounds:4: expected bars of 4"},
        {"music a\n\ttempo 100 1 4\n\tchords C\n\tflute c5 d5 e5",
         "sounds:4: expected notes that end"},
        {"music a\n\ttempo 100 1 4\n\tchords C\n\tflute c5\n\t\tbars 2 2",
         "sounds:5: expected the first"},
    };
    // Compares just the beginning of the message, as long as the expected text is, so an
    // expectation may stop before the end of a sentence.
    for (const auto& [content, expected] : cases)
        EXPECT_EQ(errorOf(content).substr(0, std::string(expected).size()), expected);
}

TEST(Score, letsTheMoodsFadeIntoEachOtherInStep) {
    ScoreReader reader;
    // One reader serves all four moods, so the vocabulary is read once and before them.
    reader.read(DataNode::readFile("assets/sounds/vocabulary"));
    std::vector<double> lengths;
    for (const std::string mood : {"calm", "mistery", "happy", "danger"}) {
        const Score score = reader.read(DataNode::readFile("assets/sounds/" + mood)).front();
        EXPECT_EQ(score.name, "Mus_" + mood);
        EXPECT_TRUE(score.loops);
        lengths.push_back(score.length);
    }
    // The lengths have to be exactly equal, or the moods would drift apart while they loop.
    EXPECT_EQ(lengths, std::vector<double>(4, lengths.at(0)));
}

// Each test gets an Orchestra of its own, but the sounds within one test share it, so whatever a
// sound left behind would be heard in the next.
class OrchestraTest : public testing::Test {
protected:
    Bytes play(const std::string& content) { return orchestra.play(text(content)).front().second; }

    std::vector<SoundFrame> hear(const std::string& content) {
        const Sound sound(play(content));
        std::vector<SoundFrame> frames(std::size_t(sound.frames()));
        sound.read(0, frames.data(), frames.size());
        return frames;
    }

    // The sound font is read from this path on the system, so these tests need it installed.
    Orchestra orchestra{"/usr/share/sounds/sf3/MuseScore_General_Lite.sf3", vocabulary};
};

// The largest swing of either channel, up or down; 0 when there are no frames.
float peak(std::span<const SoundFrame> frames) {
    float peak = 0;
    for (const SoundFrame frame : frames)
        peak = std::max({peak, std::abs(frame.left), std::abs(frame.right)});
    return peak;
}

TEST_F(OrchestraTest, playsTheSameTextTheSameWay) {
    const std::string effect = "a\n\tflute c5>e5\n\tknock . x\n";
    const Bytes first = play(effect);
    // A held pad in between: if anything of it were still ringing, the second playing of the
    // effect would differ.
    play("b\n\tpad c4 - - -\n");
    const Bytes second = play(effect);
    EXPECT_TRUE(std::ranges::equal(first, second));
}

TEST_F(OrchestraTest, beginsAtOnceAndEndsInSilence) {
    for (const char* effect : {"a\n\twood x\n", "a\n\tflute . . c5 -\n", "a\n\tpad c4 - - -\n"}) {
        const std::vector<SoundFrame> frames = hear(effect);
        const float loudest = peak(frames);
        // The first frame above a fiftieth of the peak counts as the beginning. It has to come
        // within 5 ms, even after the two rests of the flute.
        const auto start = std::ranges::find_if(frames, [&](SoundFrame frame) {
            return peak({&frame, 1}) > loudest / 50;
        });
        EXPECT_LT(start - frames.begin(), soundFramesPerSecond / 200) << effect;
        EXPECT_LT(peak(std::span(frames).last(20)), loudest / 100) << effect;
        EXPECT_LT(loudest, 1) << effect;
    }
}

TEST_F(OrchestraTest, makesAllEffectsEquallyLoudButForTheirShare) {
    // The power is summed and not divided by the length, so it compares just sounds of the same
    // notes and length, as those below are.
    const auto heard = [&](const std::string& content) {
        double power = 0;
        for (const SoundFrame frame : hear(content)) power += frame.left * frame.left;
        return std::sqrt(power);
    };
    const double plain = heard("a\n\tflute c5 - - -\n");
    // Under the instrument, loud changes one voice, and the effect is brought back to the usual
    // level. Under the effect itself, it is the share that remains, so 0.5 halves the result.
    EXPECT_NEAR(heard("a\n\tflute c5 - - -\n\t\tloud 0.1\n") / plain, 1, 0.1);
    EXPECT_NEAR(heard("a\n\tloud 0.5\n\tflute c5 - - -\n") / plain, 0.5, 0.05);
}

// A held chord that rings into its own beginning: were the loop cut from a first playing, it would
// begin in silence and jump at its seam.
TEST_F(OrchestraTest, loopsWithoutASeam) {
    const std::vector<SoundFrame> loop = hear("music a\n"
                                              "\tloop\n"
                                              "\ttempo 120 1 4\n"
                                              "\tchords C\n"
                                              "\tpad 1/2/3 - - -\n"
                                              "\t\tring 400\n");
    // Four words of half a second: the ring of the last notes must not lengthen the loop.
    EXPECT_EQ(loop.size(), 2U * soundFramesPerSecond);
    EXPECT_GT(peak(std::span(loop).first(2000)), peak(loop) / 3);

    float largestStep = 0;
    for (std::size_t i = 1; i < loop.size(); ++i)
        largestStep = std::max(largestStep, std::abs(loop[i].left - loop[i - 1].left));
    // The step from the last frame back to the first has to be smaller than the largest one
    // inside, so it can't be heard as a click.
    EXPECT_LT(std::abs(loop.front().left - loop.back().left), largestStep);
}

} // namespace
