// The game on machines that are slower or faster than it needs.
#include "app/Pacemaker.h"
#include "rehearsal/Rehearsal.h"
#include "story/Attendant.h"

#include <gtest/gtest.h>

namespace {

struct Pace : testing::Test {
    Pace() { attendant->classes = &rehearsal.stage.classes; }

    // Plays for so many seconds of the clock, on a machine that takes its time for each picture.
    void play(double seconds, double perPicture) {
        for (const double end = now + seconds; now < end; now += perPicture)
            pacemaker.playFrames(now = std::max(now, pacemaker.due()));
    }

    // Whether the music is wound with the tape when the level's first arrangement has failed.
    bool windsMusic(double perPicture) {
        rehearsal.tap(1200, 655);
        attendant->heard.clear();
        while (rehearsal.levelPlayer().currentAnimation()) play(1, perPicture);
        return attendant->heard.contains("tape");
    }

    Attendant* const attendant = new Attendant;
    Rehearsal rehearsal{std::unique_ptr<Speaker>(attendant)};
    Pacemaker pacemaker{rehearsal.stage, *attendant};
    double now = 0;
};

} // namespace

TEST_F(Pace, TheGameKeepsItsTimeHoweverLongAPictureTakes) {
    rehearsal.begin();
    for (const double perPicture : {0.001, 0.04, 0.15}) {
        const double before = rehearsal.stage.now();
        play(10, perPicture);
        EXPECT_NEAR(rehearsal.stage.now() - before, 10, 0.2) << perPicture;
    }
    const double game = rehearsal.stage.now(), real = rehearsal.stage.realTime();
    rehearsal.game->deactivateHandler();
    play(60, 0.05);
    rehearsal.game->activateHandler();
    play(1, 0.001);
    EXPECT_NEAR(rehearsal.stage.now(), game + 1, 0.2) << "a rest is not made up for";
    EXPECT_NEAR(rehearsal.stage.realTime(), real + 1, 0.2);
}

TEST_F(Pace, TheTapeDoesLessOnASlowMachine) {
    rehearsal.beginInLevel("forest");
    play(20, 0.001);
    for (int round = 0; round < 3; ++round) EXPECT_TRUE(windsMusic(0.001));
    for (int round = 0; round < 8; ++round) windsMusic(0.09);
    EXPECT_FALSE(windsMusic(0.09));
}
