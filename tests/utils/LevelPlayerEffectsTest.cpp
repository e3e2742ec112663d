/*
 * Tests the tape effect that winds clips to their rewind point, and the shaking of a layer. The
 * fixture offers a layer, an overlay, silent sounds and clips whose cues report their frame
 * numbers. A test starts an effect, hands time to stage.frame in steps of its own choice, and then
 * compares duration, final frame, cues, sounds or pixels. HeardTapeTest puts a recording speaker
 * in place of the silent one, to compare the sound itself with the track.
 */
#include "utils/LevelPlayerEffects.h"

#include "Recording.h"
#include "audio/AudioController.h"
#include "device/OffscreenCanvas.h"
#include "stage/Picture.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <set>

namespace {

class LevelPlayerEffectsTest : public testing::Test {
protected:
    // The speaker comes in as an argument because audio takes a reference to it while the members
    // are built; a derived class could not exchange it later.
    explicit LevelPlayerEffectsTest(std::unique_ptr<Speaker> speaker = silentSpeaker())
        : speaker(std::move(speaker)) {
        stage.root().add(layer);
        for (const char* name : {"SFX_rewindEffectLoop", "SFX_fastForwardEffectLoop", "Mus_calm"})
            stage.classes.define(name, minuteOfSilence());
        // Each cue of clipAt's clips calls this with its frame number, so cuesRun shows which cues
        // ran and in which order.
        stage.classes.commands["note"] = [this](Clip&, const std::vector<Value>& arguments) {
            cuesRun.push_back(static_cast<int>(arguments[0].number()));
        };
    }

    // A stopped clip that stands at a frame, each of its frames with a cue.
    std::shared_ptr<Clip> clipAt(int frame, int rewindPoint = 1) {
        // Two labels have the same name, and the first must win: a clip that starts at 3001 has to
        // end at rewindPoint and not at 2000.
        Timeline timeline{.frames = 4000, .labels = {{"rewind", rewindPoint}, {"rewind", 2000}}};
        for (int i = 1; i <= timeline.frames; ++i) timeline.cues.push_back({i, {{"note", {i}}}});
        const auto clip =
            std::make_shared<Clip>(std::make_shared<Timeline>(timeline), stage.classes);
        clip->gotoAndStop(frame);
        layer->add(clip);
        // The clip gets one frame to settle on the stage. Cues that this sets off are then
        // forgotten, so cuesRun holds just those of the winding.
        stage.frame(stage.now() + 0.01);
        cuesRun.clear();
        return clip;
    }

    // Lets frames pass until the tape effect is over; gives the seconds that this took.
    double untilDone(double frameSeconds) {
        // The limit of 60 seconds lets an effect that does not end fail by its duration instead of
        // hanging the test. The result is a whole number of steps, so it can exceed the true
        // duration by a part of one.
        const double before = stage.now();
        while (effects.rewinding() && stage.now() < before + 60)
            stage.frame(stage.now() + frameSeconds);
        return stage.now() - before;
    }

    bool sounds(const char* effect) {
        const SoundElement* sound = audio.getSFXSound(effect);
        return sound && sound->playing();
    }

    // The order of these members matters: audio is built on stage and speaker, and effects on
    // stage, layer, overlay and audio.
    Stage stage{1280, 720};
    const std::unique_ptr<Speaker> speaker;
    AudioController audio{stage.classes, *speaker, stage.tweens};
    const NodeRef layer = std::make_shared<Node>();
    const std::shared_ptr<Clip> overlay = std::make_shared<Clip>();
    LevelPlayerEffects effects{stage, layer, overlay, &audio, 1};
    std::vector<int> cuesRun;
    int calls = 0;
    const std::function<void()> callback = [this] { ++calls; };
};

class HeardTapeTest : public LevelPlayerEffectsTest {
protected:
    // heard is built after the base class, so the lambda may not run during construction; the
    // frames come when listen advances the speaker.
    HeardTapeTest()
        : LevelPlayerEffectsTest(recordingSpeaker([this](std::span<const SoundFrame> frames) {
            heard.insert(heard.end(), frames.begin(), frames.end());
        })) {}

    // Gives what is heard meanwhile.
    std::vector<SoundFrame> listen(double seconds) {
        heard.clear();
        // Rounding keeps the count right where the product is not exact; 0.2 seconds give 6 steps.
        // The speaker and the stage must advance by the same time, or sound and picture drift
        // apart.
        for (int frame = 0; frame < std::lround(seconds * 30); ++frame) {
            speaker->advance(1 / 30.);
            stage.frame(stage.now() + 1 / 30.);
        }
        return heard;
    }

    std::vector<SoundFrame> heard;
};

} // namespace

TEST_F(LevelPlayerEffectsTest, WindsAClipToItsRewindPointInItsTime) {
    struct Case {
        int from, rewindPoint;
        double seconds;
    };
    // The distance decides: up to 36 frames there is no winding, 37 take 37 / 360 = 0.1028
    // seconds, 600 run at 630 a second and take 0.9524, and from 1200 on the rate stays at 1080,
    // so 3000 take 2.7778. The last three cases wind forwards by the same rule.
    const Case cases[] = {{37, 1, 0},          {38, 1, 0.1028},   {241, 1, 0.6667},
                          {242, 1, 0.6682},    {601, 1, 0.9524},  {721, 1, 1},
                          {1300, 100, 1.1111}, {3001, 1, 2.7778}, {100, 136, 0},
                          {100, 137, 0.1028},  {1, 601, 0.9524}};
    for (const auto& [from, rewindPoint, seconds] : cases) {
        SCOPED_TRACE(from);
        const auto clip = clipAt(from, rewindPoint);
        calls = 0;
        effects.rewindAnimation(clip, callback);
        // Without winding, the callback has to come before rewindAnimation returns, and the clip
        // stays where it was.
        EXPECT_EQ(calls, seconds == 0);
        EXPECT_EQ(layer->holds(*overlay), seconds > 0);

        constexpr double frame = 1.0 / 960;
        const double passed = untilDone(frame);
        // The effect is expected to end one step after its time, with one and a half steps of
        // tolerance.
        EXPECT_NEAR(passed, seconds > 0 ? seconds + frame : 0, 1.5 * frame);
        EXPECT_EQ(calls, 1);
        EXPECT_EQ(clip->currentFrame(), seconds > 0 ? rewindPoint : from);
        EXPECT_FALSE(layer->holds(*overlay));
        EXPECT_EQ(cuesRun.empty(), seconds == 0); // those of the frames that it came onto
    }
    // These 19 frames would be too few for winding, yet with a given duration they take two
    // seconds.
    effects.rewindAnimation(clipAt(20), callback, 2);
    EXPECT_NEAR(untilDone(0.01), 2, 0.03) << "a duration holds over the distance";
}

TEST_F(LevelPlayerEffectsTest, TearsThePictureAsLongAsItRuns) {
    // Upright stripes, which no band can be pulled aside in unnoticed.
    for (double x = 0; x < stage.width; x += 64)
        layer->add(std::make_shared<Picture>(Image::plain({}, {x, 0, 32, stage.height})));
    effects.initPlayheadRewindEffect(layer, 0.5, {0, 0, stage.width, stage.height});
    OffscreenCanvas screen(stage.width, stage.height);
    // Gives a copy of the pixels, as the canvas is drawn over at the next call.
    const auto look = [&] {
        screen.canvas().clear({0, 0, 0});
        stage.draw(screen.canvas());
        const Bytes pixels = screen.pixels();
        return std::vector(pixels.data(), pixels.data() + pixels.size());
    };
    const auto whole = look();

    // The clip has no parts, so adding it leaves the picture as it was and the last comparison can
    // hold. Its 199 frames take about 0.55 seconds, or some 17 steps, and the set counts different
    // pictures once.
    effects.rewindAnimation(clipAt(200));
    std::set<std::vector<std::uint8_t>> pictures;
    for (; effects.rewinding(); stage.frame(stage.now() + 1.0 / 30)) pictures.insert(look());
    EXPECT_GT(pictures.size(), 10u) << "new bands at nearly every step";
    EXPECT_TRUE(look() == whole);
}

TEST_F(LevelPlayerEffectsTest, TheSoundIsWoundWithThePicture) {
    for (const bool backwards : {true, false}) {
        SCOPED_TRACE(backwards);
        SoundElement& calm = *audio.playMusicSound("calm");
        effects.rewindAnimation(backwards ? clipAt(600) : clipAt(1, 600), callback);
        EXPECT_FALSE(audio.audioPlayCommandsEnabled);
        EXPECT_EQ(sounds("rewindEffectLoop"), backwards);
        EXPECT_EQ(sounds("fastForwardEffectLoop"), !backwards);
        // The music itself is wound from the first step on, whereas the effect's loop sounds at
        // once.
        EXPECT_FALSE(calm.rwffing());
        stage.frame(stage.now() + 1.0 / 30);
        EXPECT_TRUE(calm.rwffing());

        untilDone(1.0 / 30);
        EXPECT_TRUE(audio.audioPlayCommandsEnabled);
        EXPECT_FALSE(sounds("rewindEffectLoop") || sounds("fastForwardEffectLoop"));
        EXPECT_FALSE(calm.rwffing() || calm.paused());
    }
    EXPECT_EQ(calls, 2);
}

TEST_F(HeardTapeTest, TheMusicIsTheTracksOwnFramesAtDoubleRate) {
    const auto track = recording(wanderingTone(30));
    stage.classes.define("Mus_danger", track);
    std::vector<SoundFrame> own(track->frames());
    track->read(0, own.data(), own.size());

    for (const bool backwards : {true, false}) {
        SCOPED_TRACE(backwards);
        audio.playMusicSound("danger");
        // After fifteen of the track's thirty seconds there is enough of it on both sides for
        // winding either way.
        listen(15);
        // 1499 frames take about 1.39 seconds, longer than the one second listened to, so the tape
        // still runs at the end. The first 0.2 seconds are left out of the comparison.
        effects.rewindAnimation(backwards ? clipAt(1500) : clipAt(1, 1500));
        listen(0.2);
        const std::vector<SoundFrame> tape = listen(0.8);

        constexpr double volume = 0.5 * 0.6;
        const int step = backwards ? -2 : 2;
        // Tells whether frame i of the tape differs from the track's frame at place + step * i.
        // With step -2 the product wraps round as an unsigned number, and the sum wraps back:
        // place 1000 and i 3 give 994.
        const auto differs = [&](std::size_t place, std::size_t i) {
            const SoundFrame& frame = own.at(place + step * i);
            return std::abs(tape[i].left - volume * frame.left) > 1e-4 ||
                   std::abs(tape[i].right - volume * frame.right) > 1e-4;
        };
        // Starting at twice the tape's length keeps place - 2 * i from going below 0; the loop's
        // bound does the same at the track's end. Two frames, 0 and 99, serve to find the place
        // quickly, and the loop after it then compares the whole tape.
        std::size_t place = 2 * tape.size(); // of the track, where the tape is at first
        while (place + 2 * tape.size() < own.size() && (differs(place, 0) || differs(place, 99)))
            ++place;
        for (std::size_t i = 0; i < tape.size(); ++i) ASSERT_FALSE(differs(place, i)) << i;
        // The tape is still running and must be stopped before the other direction begins.
        effects.stopRewind();
    }
}

TEST_F(LevelPlayerEffectsTest, SkippingWithCommandsRunsEveryCueOnceInOrder) {
    const auto clip = clipAt(10, 500);
    clip->addMark("fastForwardWithCommands");
    effects.rewindAnimation(clip, callback);
    untilDone(1.0 / 30);
    // The cues of frames 11 to 500 are expected, that is 490. A step of 1/30 second passes many
    // frames at once, so those in between must have their cues run as well.
    std::vector<int> passed(490);
    std::iota(passed.begin(), passed.end(), 11);
    EXPECT_EQ(cuesRun, passed);
    EXPECT_EQ(clip->currentFrame(), 500);
}

TEST_F(LevelPlayerEffectsTest, WindsSeveralClipsTheLastOneFirst) {
    const std::vector clips{clipAt(100), clipAt(200), clipAt(300)};
    // clipAt has put all three on the layer; the start is to be with the last one alone.
    layer->remove(*clips[0]);
    layer->remove(*clips[1]);
    effects.rewindAnimations(layer, clips, callback);

    const double total = 0.9524; // for 600 frames
    const double before = stage.now();
    while (effects.rewinding()) {
        const double passed = stage.now() - before;
        // The time is shared by length: of about 600 frames the third clip has 300, so half the
        // time, the second a third, up to 5/6, and the first the rest.
        const int winding = passed < total / 2 ? 2 : passed < total * 5 / 6 ? 1 : 0;
        // Close to a change, a step may fall on either side, so the clips are not checked there.
        const bool betweenTwo =
            std::abs(passed - total / 2) < 0.01 || std::abs(passed - total * 5 / 6) < 0.02;
        for (int i = 0; i < 3 && !betweenTwo; ++i) {
            EXPECT_EQ(layer->holds(*clips[i]), i == winding);
        }
        EXPECT_TRUE(sounds("rewindEffectLoop"));
        EXPECT_EQ(calls, 0);
        stage.frame(stage.now() + 1.0 / 960);
    }
    EXPECT_NEAR(stage.now() - before, total, 0.01);
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(layer->children().empty());
    EXPECT_FALSE(sounds("rewindEffectLoop"));
    EXPECT_EQ(clips[0]->currentFrame(), 1);
}

TEST_F(LevelPlayerEffectsTest, ASlowMachineGivesUpAndAFastOneRecovers) {
    SoundElement& calm = *audio.playMusicSound("calm");
    const auto wind = [&](double frameSeconds) {
        const auto clip = clipAt(3001);
        effects.rewindAnimation(clip, callback);
        stage.frame(stage.now() + frameSeconds);
        return clip;
    };
    EXPECT_EQ(wind(0.1)->currentFrame(), 3001);
    // The whole way would take 2.7778 seconds, so ending after 0.8 means that the effect gave up.
    // The callback must come all the same.
    EXPECT_NEAR(untilDone(0.1), 0.8, 1e-6); // two measurements of four steps each
    EXPECT_EQ(calls, 1);

    // From now on the music pauses, and the clip moves at every second step.
    const auto clip = wind(0.04);
    EXPECT_TRUE(calm.paused() && !calm.rwffing());
    int moves = 0;
    for (int i = 0; i < 20; ++i) {
        const int before = clip->currentFrame();
        stage.frame(stage.now() + 0.04);
        moves += clip->currentFrame() != before;
        EXPECT_TRUE(overlay->visible);
    }
    EXPECT_EQ(moves, 10);

    // Three measurements lead up to the full effect, in which the clip moves at every step.
    for (int i = 0; i < 12; ++i) stage.frame(stage.now() + 0.03);
    // Reaching this stage shows that the loss of quality is not final: effects keeps its measure
    // from one winding to the next and can climb again.
    for (int i = 0; i < 6; ++i) {
        const int before = clip->currentFrame();
        stage.frame(stage.now() + 0.03);
        EXPECT_NE(clip->currentFrame(), before);
        EXPECT_TRUE(overlay->visible);
    }
    // About 1.4 of the 2.7778 seconds have passed, so the second winding has not called back yet.
    EXPECT_EQ(calls, 1);
}

TEST_F(LevelPlayerEffectsTest, StopsAtOnceWithoutTheCallback) {
    // Stops before the first step, right after it, and in the middle of the winding.
    for (const int framesBefore : {0, 1, 5}) {
        SCOPED_TRACE(framesBefore);
        SoundElement& calm = *audio.playMusicSound("calm");
        const auto clip = clipAt(2000);
        effects.rewindAnimations(layer, {clip}, callback);
        for (int i = 0; i < framesBefore; ++i) stage.frame(stage.now() + 1.0 / 30);
        effects.stopRewind();
        EXPECT_FALSE(effects.rewinding());
        const int frame = clip->currentFrame();
        // A hundred steps are 3.3 seconds, more than the 1.85 that the winding would have needed,
        // so one that went on unseen would show.
        for (int i = 0; i < 100; ++i) stage.frame(stage.now() + 1.0 / 30);
        EXPECT_EQ(clip->currentFrame(), frame);
        EXPECT_EQ(calls, 0);
        EXPECT_FALSE(layer->holds(*overlay));
        EXPECT_FALSE(sounds("rewindEffectLoop") || calm.paused());
        EXPECT_TRUE(audio.audioPlayCommandsEnabled);
    }
}

TEST_F(LevelPlayerEffectsTest, ShakesLessAndLessAroundItsPlace) {
    struct Case {
        double duration, intensityX, intensityY, reachX, reachY;
    };
    // A NaN for the second intensity means the same as the first. An intensity of 1 reaches 20 to
    // a side, and 0.5 reaches 10.
    for (const Case& each : {Case{1, 0.5, std::nan(""), 10, 10}, Case{2, 1, 0, 20, 0}}) {
        effects.shake(each.duration, each.intensityX, each.intensityY);
        constexpr int frames = 30;
        for (int i = 1; i <= frames; ++i) {
            // The thirty steps cover half the duration, by which time the shaking has died down.
            stage.frame(stage.now() + each.duration / 2 / frames);
            // At step 15 this is 0.5 cubed, 0.125, so a reach of 10 allows at most 1.25, and x
            // must still be at least half of that away.
            const double left = std::pow(1 - double(i) / frames, 3);
            EXPECT_LE(std::abs(layer->x), each.reachX * left + 1e-4);
            EXPECT_GE(std::abs(layer->x), each.reachX * left / 2 - 1e-4);
            EXPECT_LE(std::abs(layer->y), each.reachY * left + 1e-4);
        }
        EXPECT_NEAR(layer->x, 0, 1e-4);
    }
    effects.shake(5, 1);
    stage.frame(stage.now() + 0.01);
    EXPECT_NE(layer->x, 0);
    effects.stopShake();
    stage.frame(stage.now() + 0.01);
    EXPECT_EQ(layer->x, 0);
    EXPECT_EQ(layer->y, 0);
}
