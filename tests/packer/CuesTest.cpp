/*
 * Reads cue sheets from text and checks the clips that come out for the arrangements of a small
 * scene. Most tests go through written(), which has readCues build the clips and listCues put each
 * one into a line of text. The scene decides which arrangements there are, and with them which
 * keys the patterns can fit. In a key such as 11_21 each group names a slide and its option, in
 * the order of the slots; full keys put the play in front and add the state to each group.
 */
#include "data/DataError.h"
#include "packer/Scenes.h"
#include "tools/packer/level/CueFile.h"
#include "tools/packer/level/Listing.h"

#include <gtest/gtest.h>

#include <map>

namespace {

using Clips = std::map<std::string, std::string>;

// Frames are parted by a bar and the commands of a frame by semicolons. The map sorts by key, so
// these tests say nothing about the order of the clips, and a second clip with the same key would
// replace the first.
Clips written(const std::string& text, const Scene& scene) {
    Clips clips;
    for (const ClipSheet& clip : readCues(DataNode::read(text, "cues"), scene))
        clips[clip.key] = listCues(clip.cues);
    return clips;
}

} // namespace

TEST(Cues, RunCommandsInTheirOrder) {
    // A word that isn't a command is taken as an effect. The number at the start of a line is the
    // frame, but after a comma 180 is the name of an effect, with volume 0.5 and pan -1.
    EXPECT_EQ(written(R"(
clip intro
	1   fadeOutAndStopMusic calm, fadeInMusic danger 0.5, playMusic 1 0.5 0
	7   birds, heroVHit 0.75, 180 0.5 -1     # an effect may have a number for its name
	90  stop, goOn 2
)",
                      sceneOf({})),
              Clips({{"intro", "1 fadeOutAndStopMusic(\"calm\"); fadeInMusic(\"danger\", 0.5); "
                               "playMusic(1, 0.5, 0) | "
                               "7 playFX(\"birds\"); playFX(\"heroVHit\", 0.75); "
                               "playFX(\"180\", 0.5, -1) | "
                               "90 stop(); goOn(2)"}}));
}

TEST(Cues, TakeOverRunsAndOtherClips) {
    // A range picks frames by their old numbers, and the shift comes after: of way, 10- leaves
    // only 15, and +20 makes it 35. The intro takes over all of clip 11, so its stop in 30 lands
    // in 130.
    EXPECT_EQ(written(R"(
run way
	7   step
	15  step2

clip 11
	way
	15  door
	30  stop

clip 12
	11 1-15        # begins like clip 11
	way 10- +20    # and then a part of the way again
	40  stop

clip intro
	1   portal
	11 +100
)",
                      sceneOf({2})),
              Clips({{"11", "7 playFX(\"step\") | 15 playFX(\"step2\"); playFX(\"door\") | "
                            "30 stop()"},
                     {"12", "7 playFX(\"step\") | 15 playFX(\"step2\"); playFX(\"door\") | "
                            "35 playFX(\"step2\") | 40 stop()"},
                     {"intro", "1 playFX(\"portal\") | 107 playFX(\"step\") | "
                               "115 playFX(\"step2\"); playFX(\"door\") | 130 stop()"}}));
}

TEST(Cues, RunsCanDifferFromClipToClip) {
    // The run with the pattern *2 is for clip 12, the plain one for the rest. The choice belongs
    // to the clip in which the run is used: the intro gets the arrow through clip 12, at 1 + 10 +
    // 100 = 111.
    EXPECT_EQ(written(R"(
run shot *2
	1   arrow
run shot
	1   cannonBall
	9   smoke

clip 1*
	shot +10
	30  stop

clip intro
	12 +100
)",
                      sceneOf({2})),
              Clips({{"11", "11 playFX(\"cannonBall\") | 19 playFX(\"smoke\") | 30 stop()"},
                     {"12", "11 playFX(\"arrow\") | 30 stop()"},
                     {"intro", "111 playFX(\"arrow\") | 130 stop()"}}));
}

TEST(Cues, PatternsSpeakForWhatCanBeArranged) {
    const std::string text = R"(
clip 1?_*
	9   stop
clip 12_2? except 12_23
	8   stop
clip 12_21 21_*
	7   stop
)";
    // The closer pattern wins: 12_21 is named outright, and 12_22 fits 12_2? better than 1?_*. The
    // exception sends 12_23 back to the first pattern. 22_11 and the others that nothing fits get
    // no clip at all.
    EXPECT_EQ(written(text, sceneOf({2, 3}, 1, false)), Clips({{"11_21", "9 stop()"},
                                                               {"11_22", "9 stop()"},
                                                               {"11_23", "9 stop()"},
                                                               {"12_21", "7 stop()"},
                                                               {"12_22", "8 stop()"},
                                                               {"12_23", "9 stop()"},
                                                               {"21_11", "7 stop()"},
                                                               {"21_12", "7 stop()"}}));
}

TEST(Cues, AlsoAddsBeforeOrAfter) {
    // What is written above the clip comes before its commands in the same frame, what is written
    // below comes after. The pin in 15 is dropped because the clip stops in 10, and the intro
    // takes over the clip with all its additions, 5 becoming 25.
    EXPECT_EQ(
        written(R"(
also *_22
	5   pin
	15  pin
clip *
	5   net
	10  stop
also 11_*
	5   loop
clip intro
	11_22 +20
)",
                sceneOf({2, 2})),
        Clips({{"11_21", "5 playFX(\"net\"); playFX(\"loop\") | 10 stop()"},
               {"11_22", "5 playFX(\"pin\"); playFX(\"net\"); playFX(\"loop\") | 10 stop()"},
               {"12_21", "5 playFX(\"net\") | 10 stop()"},
               {"12_22", "5 playFX(\"pin\"); playFX(\"net\") | 10 stop()"},
               {"intro", "25 playFX(\"pin\"); playFX(\"net\"); playFX(\"loop\") | 30 stop()"}}));
}

// Options change their states from play to play, and only the arrangements that follow get a clip.
TEST(Cues, FollowThePlaysOfALevel) {
    // Only 1_121 goes on, after setting option 1 to state 2 and option 2 to state 3. So the second
    // play can begin with 112 or 123 and nothing else, and 2_* makes just these two. The star
    // stands for each slide, here the only one.
    EXPECT_EQ(written(R"(
keys full
clip 1_*
	5   stop
clip 1_121
	6   stop, setSlideOptionState * 1 2, setSlideOptionState 1 2 3, goOn 2
clip 2_*
	7   stop, goOn
)",
                      sceneOf({2}, 3)),
              Clips({{"1_111", "5 stop()"},
                     {"1_121", "6 stop(); setSlideOptionState(1, 1, 2); "
                               "setSlideOptionState(1, 2, 3); goOn(2)"},
                     {"2_112", "7 stop(); goOn()"},
                     {"2_123", "7 stop(); goOn()"}}));
}

TEST(Cues, RaiseTheStatesOfWhatStandsInASlot) {
    // The first number is a slot and the second how far to raise. With slide 2 in slot 1, slide 2
    // goes from 1 to 2 and slide 1 from 1 to 3.
    EXPECT_EQ(written(R"(
keys full
clip *
	5   stop, raiseState 1 1, raiseState 2 2, goOn
)",
                      sceneOf({1, 1}, 3, false)),
              Clips({{"1_111_211", "5 stop(); setSlideOptionState(1, 1, 2); "
                                   "setSlideOptionState(2, 1, 3); goOn()"},
                     {"1_211_111", "5 stop(); setSlideOptionState(2, 1, 2); "
                                   "setSlideOptionState(1, 1, 3); goOn()"}}));
}

TEST(Cues, SlidesHaveSounds) {
    // The sounds are listed by slide, but slot1 and slot2 play whatever slide stands there, so the
    // same line gives ball first in 11_21 and square first in 21_11.
    EXPECT_EQ(written(R"(
sounds ball square
clip *
	1   slot1, slot2
	9   stopFX slot2
	20  stop
)",
                      sceneOf({1, 1}, 1, false)),
              Clips({{"11_21", "1 playFX(\"ball\"); playFX(\"square\") | 9 stopFX(\"square\") | "
                               "20 stop()"},
                     {"21_11", "1 playFX(\"square\"); playFX(\"ball\") | 9 stopFX(\"ball\") | "
                               "20 stop()"}}));
}

TEST(Cues, FootstepsKeepTheirPace) {
    // Steps are 8 frames apart unless told otherwise: 7, then 15, then 20 because of the +5. In
    // the second row every 6 leads from 22 to 28. The numbers in between choose the sound, as in
    // heroStepNormal3.
    EXPECT_EQ(written(R"(
clip *
	7   steps 3 1 +5 2
	15  door
	22  steps stepSnow every 6 4 1
	30  stop
)",
                      sceneOf({1})),
              Clips({{"11", "7 playFX(\"heroStepNormal3\") | "
                            "15 playFX(\"heroStepNormal1\"); playFX(\"door\") | "
                            "20 playFX(\"heroStepNormal2\") | 22 playFX(\"stepSnow4\") | "
                            "28 playFX(\"stepSnow1\") | 30 stop()"}}));
}

TEST(Cues, HoldFramesLabelsAndChildren) {
    const auto clips = readCues(DataNode::read(R"(
also *_22
	child extra
clip *
	40  extra, stop
	child extra_fx 10-
	label rewind 12
clip Tut_meadow_1
	frames 60
)",
                                               "cues"),
                                sceneOf({1, 2}));
    // The checks below index the list, so the test has to end here if the count is wrong. The
    // arrangements 11_21 and 11_22 come first, then the clip with a name of its own.
    ASSERT_EQ(clips.size(), 3);
    const ClipSheet& withExtra = clips[1];
    EXPECT_EQ(withExtra.className("meadow"), "Anm_meadow_11_22");
    // The length comes from the last cue, the stop in 40. A child without a range lasts until
    // then, and 10- leaves only the end open.
    EXPECT_EQ(withExtra.frames, 40);
    EXPECT_EQ(withExtra.labels.at(0).frame, 12);
    ASSERT_EQ(withExtra.children.size(), 2);
    EXPECT_EQ(withExtra.children[0].to, 40);
    EXPECT_EQ(withExtra.children[1].from, 10);
    EXPECT_EQ(clips[0].children.size(), 1);
    // A clip that isn't for an arrangement keeps its name as it is, without Anm_ and the level in
    // front.
    EXPECT_EQ(clips[2].className("meadow"), "Tut_meadow_1");
    // There are no cues to take a length from, so the sheet gives it.
    EXPECT_EQ(clips[2].frames, 60);
}

TEST(Cues, AnIntroIsWoundBackToWhereItPlaysAnArrangementOut) {
    // The label goes where frame 1 of the arrangement would land, 1 + 43 = 44, even though only
    // the frames from 7 on are taken over. A label written by hand replaces it instead of adding a
    // second one.
    for (const auto& [label, frame] : {std::pair{"", 44}, {"\tlabel rewind 39\n", 39}}) {
        const std::string text =
            std::string("clip 11\n\t9 stop\nclip intro\n\t11 7- +43\n") + label;
        const auto labels = readCues(DataNode::read(text, "cues"), sceneOf({1})).back().labels;
        ASSERT_EQ(labels.size(), 1);
        EXPECT_EQ(labels[0].name, "rewind");
        EXPECT_EQ(labels[0].frame, frame);
    }
}

TEST(Cues, ErrorsNameTheLineAndWhatWasExpected) {
    // All cases share a scene of one slide with two options in a single state. That is why 13,
    // slot 2 and state 2 are mistakes, and why 1* and ?2 clash over 12. What shows only when the
    // clip is complete, such as a missing stop, is put down to the line where the clip begins.
    const std::pair<const char*, const char*> cases[] = {
        {"clip 11\n\t9 stop\nclap 12\n", "cues:3: expected run, clip or also"},
        {"keys some\n", "cues:1: expected play or full"},
        {"clip 13\n\t9 stop\n",
         "cues:1: expected an arrangement of the level's slides instead of 13"},
        {"clip 11\n\t0 birds\n\t9 stop\n", "cues:2: expected a frame, counted from 1"},
        {"clip 11\n\t7.5 birds\n\t9 stop\n", "cues:2: expected a frame, counted from 1"},
        {"clip 11\n\t7 birds\n\t7 stop\n", "cues:3: expected a frame after 7"},
        {"clip 11\n\t7 birds loud\n\t9 stop\n", "cues:2: expected playFX effect [volume] [pan]"},
        {"clip 11\n\t9 stop, goOn 1 2\n", "cues:2: expected goOn [state]"},
        {"clip 11\n\t9 stop,\n", "cues:2: expected a command"},
        {"clip 11\n\t9 fadeMusic calm\n", "cues:2: expected fadeMusic track volume [seconds]"},
        {"clip 11\n\t9 birds\n", "cues:1: expected a stop in the last frame of 11"},
        {"clip 11\n\t9 stop\n\tlabel rewind 12\n",
         "cues:1: expected labels and children within the 9 frames of 11"},
        {"clip 11\n\t9 stop\nclip 12\n\t11 9-3\n", "cues:4: expected frames such as 7-90 or 7-"},
        {"clip 11\n\t9 goOn, stop\n", "cues:2: expected stop before goOn"},
        {"clip 11\n\t9 stop\n\t12 birds\n", "cues:3: expected nothing after the stop in frame 9"},
        {"clip 11\n\tway +3\n\t9 stop\n",
         "cues:2: expected a frame, or the name of a run or of an arrangement's clip"},
        {"run way\n\tway\nclip 11\n\tway\n\t9 stop\n",
         "cues:2: expected lists that don't take over each other in a circle"},
        {"clip 11\n\t9 stop, setSlideOptionState 1 1 2\n",
         "cues:2: expected a state that option 1 of slide 1 has"},
        {"clip 11\n\t9 stop, raiseState 2 1\n", "cues:2: expected a slot of the level"},
        {"clip 11\n\t9 stop, raiseState 1 1\n",
         "cues:2: expected a state that the options have in 11"},
        {"clip 1*\n\t9 stop\nclip ?2\n\t9 stop\n",
         "cues:3: expected a pattern that doesn't fit 12 just as another does"},
        {"clip *\n\t9 stop\nalso 2*\n\t3 birds\n", "cues:3: expected a clip that 2* fits"},
    };
    for (const auto& [text, error] : cases) {
        try {
            written(text, sceneOf({2}));
            ADD_FAILURE() << "no error in\n" << text;
        } catch (const DataError& thrown) {
            // The whole message has to match, with the name cues that written() gives to the text.
            EXPECT_STREQ(thrown.what(), error) << text;
        }
    }
}
