/*
 * Tests how the stage passes the pointer on to its nodes, drags a node, loads packages and rests.
 * The boxes of the fixture write what they hear into `told`, as their name and a sign, so one
 * string shows who was reached and in which order. Pointer events take effect at once, while a
 * load is answered in a later `frame`.
 */
#include "stage/Stage.h"
#include "stage/Picture.h"

#include <gtest/gtest.h>

namespace {

struct StageTest : testing::Test {
    Stage stage{1280, 720};
    std::string told;
    std::vector<Listener> listeners;

    NodeRef box(const std::string& name, Rect place) {
        const auto node = std::make_shared<Picture>(Image::plain({}, place));
        node->name = name;
        listen(*node);
        return node;
    }

    void listen(Node& node) {
        // The inner function copies `what`, because it is called long after this one has returned;
        // the node is held by reference and owns the signal itself.
        const auto note = [&](Signal<const PointerEvent&>& signal, const char* what) {
            listeners.push_back(signal.listen(
                [this, &node, what](const PointerEvent&) { told += node.name + what + " "; }));
        };
        // In `told` + is a press, - a release, ! a click and < the pointer leaving.
        note(node.pressed, "+");
        note(node.released, "-");
        note(node.clicked, "!");
        note(node.left, "<");
    }

    std::string tap(double x, double y) {
        // Forgets what was told before, so an expectation covers a single tap.
        told.clear();
        stage.pointer(PointerAction::Press, x, y);
        stage.pointer(PointerAction::Release, x, y);
        return told;
    }
};

} // namespace

TEST_F(StageTest, APressReachesTheTopmostNodeThatTakesItAndThoseAroundIt) {
    const auto group = std::make_shared<Node>();
    group->name = "group";
    group->x = 100;
    group->scaleX = group->scaleY = 2;
    listen(*group);
    group->add(box("low", {0, 0, 50, 50}));
    group->add(box("high", {25, 25, 50, 50}));
    stage.root().add(group);

    // The group stands at 100 and is doubled, so 110, 10 is 5, 5 inside it, where only "low" lies.
    // The inner node hears each event before the group.
    EXPECT_EQ(tap(110, 10), "low+ group+ low- group- low! group! ");
    // This is 45, 45 inside the group, where both boxes lie; "high" was added later and is on top.
    // The group isn't left, since the pointer stays within it.
    EXPECT_EQ(tap(190, 90), "low< high+ group+ high- group- high! group! ");
    EXPECT_EQ(tap(90, 10), "high< group< ");
    group->child("high")->takesPointer = false;
    EXPECT_EQ(tap(190, 90), "low+ group+ low- group- low! group! ");
    group->childrenTakePointer = false;
    // With its children shut off the group still takes the press itself, as their area counts as
    // its own.
    EXPECT_EQ(tap(190, 90), "low< group+ group- group! ");
    group->takesPointer = false;
    EXPECT_EQ(tap(190, 90), "group< ");
}

TEST_F(StageTest, AReleaseElsewhereIsNoClick) {
    stage.root().add(box("a", {0, 0, 50, 50}));
    stage.root().add(box("b", {50, 0, 50, 50}));
    stage.pointer(PointerAction::Press, 10, 10);
    stage.pointer(PointerAction::Release, 60, 10);
    // The release goes to the node under the pointer, not to the one that was pressed, and neither
    // of them is clicked.
    EXPECT_EQ(told, "a+ a< b- ");
}

TEST_F(StageTest, NobodyIsKeptByThePointer) {
    stage.root().add(std::make_shared<Picture>(Image::plain({}, {0, 0, 50, 50})));
    // A weak pointer, so that the test doesn't keep the node alive itself; after `removeAll` only
    // the stage could.
    const std::weak_ptr<Node> pressed = stage.root().children().front();
    stage.pointer(PointerAction::Press, 10, 10);
    stage.root().removeAll();
    EXPECT_TRUE(pressed.expired());
    // Nothing is expected but that a release after the pressed node has gone does no harm.
    stage.pointer(PointerAction::Release, 10, 10);
}

TEST_F(StageTest, ADraggedNodeFollowsThePointerWithinItsBounds) {
    const auto layer = std::make_shared<Node>();
    layer->scaleX = layer->scaleY = 0.5;
    const auto node = box("slide", {0, 0, 200, 200});
    layer->add(node);
    stage.root().add(layer);
    stage.pointer(PointerAction::Press, 50, 50);
    // The bounds are for the node's x and y within its layer: x from 0 to 300, y held at 0.
    stage.drag(*node, {0, 0, 300, 0});
    stage.pointer(PointerAction::Move, 100, 90);
    // The pointer has moved by 50, which is 100 in a layer of half size; the 40 downwards are cut
    // off by the bounds.
    EXPECT_DOUBLE_EQ(node->x, 100);
    EXPECT_DOUBLE_EQ(node->y, 0);
    stage.pointer(PointerAction::Move, 900, 90);
    EXPECT_DOUBLE_EQ(node->x, 300);
    stage.stopDragging();
    stage.pointer(PointerAction::Move, 0, 0);
    EXPECT_DOUBLE_EQ(node->x, 300);
}

TEST_F(StageTest, ALoadAnswersBetweenFramesAndADamagedPackageChangesNothing) {
    std::string answer;
    std::shared_ptr<Package> kept;
    const auto load = [&](Bytes file) {
        stage.load(
            std::move(file), "village.pack", [&](auto package) { kept = package, answer = "in"; },
            [&](const std::string& why) { answer = why; });
    };
    load(writePackage({"scene", {{"scene", std::make_shared<Timeline>()}}}));
    // Still empty: the answer waits for the next frame, even though the file was handed over
    // whole.
    EXPECT_EQ(answer, "");
    stage.frame(0.1);
    EXPECT_EQ(answer, "in");
    EXPECT_TRUE(kept->root());

    load(Bytes({1, 2, 3}));
    stage.frame(0.2);
    EXPECT_TRUE(answer.starts_with("village.pack")) << answer;
    // The first package is still in `kept`, as the failed load doesn't touch it, so its class has
    // to be there.
    EXPECT_TRUE(stage.classes.has("scene"));
}

TEST_F(StageTest, NothingIsClickedWhileTheGameRests) {
    stage.root().add(box("button", {0, 0, 50, 50}));
    listeners.push_back(stage.released.listen([this](const PointerEvent&) { told += "free "; }));
    stage.pointer(PointerAction::Press, 10, 10);
    stage.frameRate = 0;
    // The press reaches nobody, but the button pressed before is left, and the stage's own
    // `released` is heard even now.
    EXPECT_EQ(tap(10, 10), "button< free ") << "but what was held is let go";
    stage.frameRate = 60;
    EXPECT_EQ(tap(10, 10), "button+ button- free button! ");
}
