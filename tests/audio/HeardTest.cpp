// What reaches the ear.
#include "Recording.h"
#include "audio/AudioController.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

namespace {

// Twenty seconds of a whole number of hertz hold only whole waves, so the end joins the beginning
// without a jump when the sound loops.
std::shared_ptr<const Sound> tone(double hertz) {
    std::vector<SoundFrame> frames(20 * soundFramesPerSecond);
    for (std::size_t i = 0; i < frames.size(); ++i)
        frames[i].left = frames[i].right =
            float(0.8 * std::sin(2 * std::numbers::pi * hertz * i / soundFramesPerSecond));
    return recording(frames);
}

struct Heard : testing::Test {
    std::vector<SoundFrame> heard; // since the last look
    // The callback appends to `heard`, which therefore has to be declared before the speaker.
    const std::unique_ptr<Speaker> speaker = recordingSpeaker(
        [this](auto frames) { heard.insert(heard.end(), frames.begin(), frames.end()); });
    Tweens tweens;
    ClassSpace classes;
    AudioController audio{classes, *speaker, tweens};

    void pass(double seconds) {
        // Each pass starts afresh, so the measurements below cover just its own seconds.
        heard.clear();
        for (int frame = 0; frame < seconds * 60; ++frame) {
            tweens.advance(1 / 60.);
            speaker->advance(1 / 60.);
        }
    }

    double loudest() const {
        double peak = 0;
        for (const SoundFrame& frame : heard) peak = std::max<double>(peak, std::abs(frame.left));
        return peak;
    }

    // Counts the places where the left side rises through zero, one for each wave, and divides by
    // the time heard.
    double hertz() const {
        int waves = 0;
        for (std::size_t i = 1; i < heard.size(); ++i)
            if (heard[i - 1].left < 0 && heard[i].left >= 0) ++waves;
        return waves * double(soundFramesPerSecond) / heard.size();
    }
};

} // namespace

TEST_F(Heard, TracksThatTakeTurnsSoundAsOneAndWindAnOctaveUp) {
    classes.define("Mus_calm", tone(441));
    classes.define("Mus_danger", tone(441));
    audio.default_audioPlayMusic("calm");
    pass(2);
    // While one fades out and the other in, their volumes add up to 1. In step, the two waves of
    // height 0.8 make 0.8 times the sound volume of 0.5, so the peak stays at 0.4 throughout.
    audio.audioFadeOutAndStopMusic("calm", 2);
    audio.audioFadeInMusic("danger", 2);
    for (int i = 0; i < 10; ++i) {
        pass(0.25);
        EXPECT_NEAR(loudest(), 0.4, 0.01) << "out of step, two waves would weaken each other";
    }

    audio.prepareFastForwardMusicPlayingLimitedOrPauseInstead(1);
    audio.fastForwardOnlyPreparedMusicPlaying();
    // The first tenth of a second is heard but not measured, because the change from one sound to
    // the other may fall into it. The same is done after the resume.
    pass(0.1);
    pass(0.9);
    // Winding skips every second frame, which doubles 441 hertz, and plays at 0.6 of the volume.
    EXPECT_NEAR(hertz(), 882, 5);
    EXPECT_NEAR(loudest(), 0.4 * 0.6, 0.01);
    audio.resumeMusicPlaying();
    // danger started at 2 seconds, played for 2.5 and was wound for one, which counts as four:
    // 8,500 ms.
    EXPECT_NEAR(audio.getMusicSound("danger")->position(), 8500, 50);
    pass(0.1);
    pass(0.5);
    EXPECT_NEAR(hertz(), 441, 5);
}
