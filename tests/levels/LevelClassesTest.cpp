/*
 * Small timelines are defined by hand, made into clips through the classes that addLevelClasses
 * registers, and judged by the frame or the place of their children. One test steps a clip through
 * its frames, the other enters a scene twice and measures where things appear.
 */
#include "levels/LevelClasses.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

// The reels of a slot machine turn with the clip that shows them, also when it is wound back.
TEST(addAnimPosition_302, ShowsTheFrameOfItsHolder) {
    const std::string reels = "addAnimPosition_302";
    Stage stage{1280, 720};
    addLevelClasses(stage.classes);
    stage.classes.define(reels, std::make_shared<const Timeline>(Timeline{.frames = 20}));
    Pose pose;
    stage.classes.define("play", std::make_shared<const Timeline>(Timeline{
                                     .frames = 30, .parts = {{"reels", reels, 5, 12, {pose}}}}));
    const auto play = stage.classes.makeClip("play");
    // Gives the follower's frame after so many steps of a thirtieth of a second, or 0 while the
    // clip has no such child.
    const auto frames = [&](int count) {
        for (; count > 0; --count) stage.frame(stage.now() + 1. / 30);
        const auto follower = play->child<Clip>("reels");
        return follower ? follower->currentFrame() : 0;
    };
    stage.root().add(play);

    // The child comes with frame 5 and shows its own first frame; from the next step on it has the
    // number of its holder's frame.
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

TEST(MineScene, ShowsItsUnnamedChildInPerspective) {
    Stage stage{1280, 720};
    addLevelClasses(stage.classes);
    const auto define = [&](const char* name, std::vector<Part> parts) {
        stage.classes.define(name, std::make_shared<const Timeline>(Timeline{.parts = parts}));
    };
    define("tunnel", {{"near", "", 1, 1, {{}}}, {"far", "", 1, 1, {{.z = 528.275f}}}});
    define("mine/scene", {{"bg", "", 1, 1, {{}}}, {"", "tunnel", 1, 1, {{}}}});
    const auto scene = stage.classes.makeClip("mine/scene");
    // The place is read through the child with the empty name, the one that the scene has to show
    // in perspective.
    const auto expectPlace = [&](const char* name, Point at, double scale) {
        const Matrix place = scene->child("")->child(name)->toScreen();
        EXPECT_NEAR(place.x, at.x, 0.1) << name;
        EXPECT_NEAR(place.y, at.y, 0.1) << name;
        EXPECT_NEAR(place.a, scale, 0.001) << name;
    };

    // The perspective is taken away after the first visit, so the second passes only if entering
    // the scene sets it up again.
    for (int visit = 1; visit <= 2; ++visit) {
        stage.root().add(scene);
        expectPlace("near", {1136, 1280}, 1);
        // At this depth things have half their size and lie midway between the near place and
        // (275, 200): at 705.5 and 740.
        expectPlace("far", {(1136 + 275) / 2., (1280 + 200) / 2.}, 0.5); // halfway to the centre
        scene->leave();
        scene->perspective.reset();
    }
}
