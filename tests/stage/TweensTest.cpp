/*
 * Tests the tweens with a clock that the test moves on by hand: when they start, who wins a
 * property that two of them want, and how they are paused and killed. Each appends its word to
 * `ended` when it completes.
 */
#include "stage/Tweens.h"

#include <gtest/gtest.h>

namespace {

struct TweensTest : testing::Test {
    Tweens tweens;
    double x = 0, y = 0;
    std::string ended;

    TweenOptions ending(const char* word, double delay = 0) {
        return {.ease = linear, .delay = delay, .onUpdate = {}, .onComplete = [this, word] {
                    ended += word;
                }};
    }
};

} // namespace

TEST_F(TweensTest, MovesFromWhereThePropertyIsWhenItsTurnComes) {
    tweens.move(property(x), 10, 1, ending("x", 0.5));
    x = 5;
    tweens.advance(0.25);
    EXPECT_EQ(x, 5);
    tweens.advance(0.75);
    // After the delay of 0.5 half of the second has passed: halfway from 5, not from 0, to 10.
    EXPECT_DOUBLE_EQ(x, 7.5);
    EXPECT_EQ(ended, "");
    tweens.advance(5);
    EXPECT_EQ(x, 10);
    EXPECT_EQ(ended, "x");
    tweens.advance(1);
    EXPECT_EQ(ended, "x");
}

TEST_F(TweensTest, ANewerOneTakesThePropertyAndOneLeftWithNothingEndsUnheard) {
    const TweenRef both = tweens.move({{property(x), 10}, {property(y), 10}}, 1, ending("both"));
    const TweenRef lone = tweens.move(property(y), 20, 1, ending("lone"));
    tweens.advance(0.5);
    tweens.move(property(y), 0, 1, ending("new"));
    tweens.advance(0.5);
    EXPECT_EQ(x, 10);
    // "lone" took y from "both" and brought it to 10; "new" has halved that.
    EXPECT_DOUBLE_EQ(y, 5);
    EXPECT_EQ(ended, "both");
    EXPECT_FALSE(lone->running());
    tweens.advance(0.5);
    EXPECT_EQ(ended, "bothnew");
}

TEST_F(TweensTest, CanBePausedAndKilledAlsoFromWithinACall) {
    const TweenRef tween = tweens.move(property(x), 10, 1, ending("x"));
    tweens.advance(0.5);
    tween->pause();
    tweens.advance(9);
    EXPECT_DOUBLE_EQ(x, 5);
    tween->resume();
    tweens.after(0.1, [&] { tweens.killOf(&x), ended += "killed"; });
    tweens.advance(0.1);
    tweens.advance(9);
    EXPECT_EQ(ended, "killed");
    // Half a second gave 5 and the 0.1 before the kill one more.
    EXPECT_DOUBLE_EQ(x, 6);
}
