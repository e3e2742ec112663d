#include "levels/LevelClasses.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

// The reels of a slot machine turn with the clip that shows them, also when it is wound back.
TEST(FrameFollower, ShowsTheFrameOfItsHolder) {
    const std::string reels = "jackpot/addAnimPosition_302";
    Stage stage{1280, 720};
    addLevelClasses(stage.classes);
    stage.classes.define(reels, std::make_shared<const Timeline>(Timeline{.frames = 20}));
    Pose pose;
    stage.classes.define("play", std::make_shared<const Timeline>(Timeline{
                                     .frames = 30, .parts = {{"reels", reels, 5, 12, {pose}}}}));
    const auto play = stage.classes.makeClip("play");
    const auto frames = [&](int count) {
        for (; count > 0; --count) stage.frame(stage.now() + 1. / 30);
        const auto follower = play->child<Clip>("reels");
        return follower ? follower->currentFrame() : 0;
    };
    stage.root().add(play);

    EXPECT_EQ(frames(5), 1); // it has just come
    EXPECT_EQ(frames(1), 6);
    EXPECT_EQ(frames(3), 9);
    play->gotoAndStop(7);
    EXPECT_EQ(frames(1), 7);
    play->gotoAndStop(20);
    EXPECT_EQ(frames(1), 0);
    play->gotoAndStop(11); // it comes again, and follows again
    EXPECT_EQ(frames(2), 11);
}
