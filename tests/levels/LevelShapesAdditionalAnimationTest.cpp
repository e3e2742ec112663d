/*
 * Covers what a level's clip does beyond its own timeline: the companion it attaches by a cue, and
 * the nested effects that rest when it rests. The fixture defines the clips, records the
 * companion's cues in heard, and begin() puts a play on the stage; frames() then moves both along,
 * and the tests wind the play back and forth. The last test stands apart and looks at the frames
 * in which effects start.
 */
#include "levels/LevelClasses.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

namespace {

// A play that attaches a companion in its first frame and has an effect in it, and another effect
// where it doesn't count as one.
struct CompanionTest : testing::Test {
    Stage stage{1280, 720};
    std::string heard;
    std::shared_ptr<Clip> play;

    CompanionTest() {
        addLevelClasses(stage.classes);
        stage.classes.commands["note"] = [this](Clip&, const std::vector<Value>& arguments) {
            heard += *arguments.at(0).text() + " ";
        };
        // Longer than the steps of a test, so an effect that has stopped was held and has not run
        // out.
        define("spark", {.frames = 100});
        // The wheel has a single frame, so its spark has no moving holder of its own and depends
        // on the play above it.
        define("wheel", {.frames = 1, .parts = {{"fx_0", "spark", 1, 1, {Pose{}}}}});
        // The linkage "1_1" given to addAnimation leads to the class of this name.
        define("AddAnm_shapes_1_1", {.frames = 40,
                                     .cues = {note(2, "step"), note(9, "button"), note(20, "zap")},
                                     .parts = {{"fx_0", "spark", 1, 40, {Pose{}}}}});
    }

    void define(const std::string& name, Timeline timeline) {
        stage.classes.define(name, std::make_shared<const Timeline>(std::move(timeline)));
    }

    static Cue note(int frame, const char* word) { return {frame, {{"note", {word}}}}; }

    void begin(const std::string& companion) {
        // The linkage is part of the name, so plays with different companions don't replace each
        // other's timeline.
        const std::string name = "play" + companion;
        define(name, {.frames = 40,
                      .cues = {{1, {{"addAnimation", {companion}}}}},
                      .parts = {{"wheel", "wheel", 1, 40, {Pose{}}}}});
        play = stage.classes.makeClip(name);
        stage.root().add(play);
    }

    void frames(int count) {
        for (; count > 0; --count) stage.frame(stage.now() + 1. / 30);
    }

    // The companion is the first child of a node named additionalAnm; without that node, or with
    // an empty one, the answer is null.
    std::shared_ptr<Clip> companion() const {
        const NodeRef added = play->child("additionalAnm");
        return added && !added->children().empty()
                   ? std::dynamic_pointer_cast<Clip>(added->children().front())
                   : nullptr;
    }

    // The holder must have its fx_0, as there is no check for null.
    static bool sparks(const Clip& holder) { return holder.child<Clip>("fx_0")->playing(); }
    bool wheelSparks() const { return sparks(*play->child<Clip>("wheel")); }
};

} // namespace

TEST_F(CompanionTest, GoesAlongFrameByFrameAndIsHeardOnce) {
    begin("1_1");
    frames(10);
    ASSERT_TRUE(companion());
    EXPECT_EQ(companion()->currentFrame(), 10);
    EXPECT_EQ(heard, "step button ");
    // Frame 1 holds the cue that attaches the companion, and going there runs it a second time.
    // The two children counted below are the wheel and the one holder.
    play->gotoAndStop(1); // attaches nothing more
    play->gotoAndStop(5);
    frames(2);
    EXPECT_EQ(companion()->currentFrame(), 5);
    EXPECT_EQ(play->children().size(), 2u);
    // The play has no cue of its own in frame 20; the companion's is run although it stands in
    // frame 5.
    play->runCue(20); // ahead of time
    EXPECT_EQ(heard, "step button zap ");

    play->leave();
    stage.root().add(play);
    // Leaving the stage ends the tie: the play goes on to 30 while its companion keeps the frame
    // it had.
    play->gotoAndStop(30);
    frames(2);
    EXPECT_EQ(companion()->currentFrame(), 5); // for good
}

TEST_F(CompanionTest, EffectsStandStillWithTheirClip) {
    // An empty linkage attaches nothing, and yet the effects of the play follow the same rule.
    for (const char* linkage : {"1_1", ""}) {
        begin(linkage);
        frames(10);
        EXPECT_TRUE(wheelSparks());
        play->stop();
        frames(1);
        EXPECT_FALSE(wheelSparks());
        play->gotoAndStop(4); // wound back
        frames(1);
        // This is forward from 4 but not beyond 10, where the clip had stood before, so the
        // effects still rest. Frame 11 is beyond it and wakes them.
        play->gotoAndStop(9);
        frames(1);
        EXPECT_FALSE(wheelSparks());
        play->gotoAndStop(11);
        frames(1);
        EXPECT_TRUE(wheelSparks());

        // A frame in which the clip hasn't moved is enough to put them to rest again.
        frames(1);
        EXPECT_FALSE(wheelSparks());
        // A visit to the first frame forgets how far the clip had come; otherwise 2 would have to
        // wait until 11 was passed.
        play->gotoAndStop(1);
        frames(1);
        play->gotoAndStop(2); // from its beginning it goes on at once
        frames(1);
        EXPECT_TRUE(wheelSparks());
        if (companion()) {
            EXPECT_TRUE(sparks(*companion()));
        }
    }
}

TEST_F(CompanionTest, WithoutAPictureOfThatNameTheClipPlaysAlone) {
    begin("9_9");
    frames(10);
    play->stop();
    frames(2);
    EXPECT_FALSE(companion());
    // Unlike with an empty linkage, the effects here run on although the clip has stopped.
    EXPECT_TRUE(wheelSparks());
}

// Lights that blink would all do so at once.
TEST(StaggeredEffects, BeginInFramesOfTheirOwn) {
    Stage stage{1280, 720};
    addLevelClasses(stage.classes);
    const auto define = [&](const char* name, Timeline timeline) {
        stage.classes.define(name, std::make_shared<const Timeline>(std::move(timeline)));
    };
    define("light", {.frames = 60});
    Timeline lights;
    for (const char* name : {"fx_0", "fx_1", "fx_2", "fx_3", "fx_4", "fx_5", "fx_6"})
        lights.parts.push_back({name, "light", 1, 1, {Pose{}}});
    define("Shape1_143", lights);

    const auto shape = stage.classes.makeClip("Shape1_143");
    std::vector<int> frames;
    for (const NodeRef& light : shape->children())
        frames.push_back(dynamic_cast<const Clip&>(*light).currentFrame());
    // The frames are read before the stage has made a step, so they are set while the clip is
    // made. They depend on the effect, lie within the light's 60 frames and may coincide: fx_0 and
    // fx_5 both begin in 33.
    EXPECT_EQ(frames, (std::vector{33, 21, 40, 8, 12, 33, 1}));
}
