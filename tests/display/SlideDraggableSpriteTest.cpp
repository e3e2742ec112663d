/*
 * Drives a row of SlideDraggableSprite objects with made-up pointer events and frames of a
 * sixtieth of a second, and checks which option fills the screen, where the slides stand and which
 * callbacks ran. build() makes the slides, press(), move() and release() send the pointer in slide
 * units, and frames() lets the time pass in which strips and slides glide. The callbacks append a
 * word each to told, so one string shows both which of them ran and in what order.
 */
#include "display/SlideDraggableSprite.h"

#include "stage/Picture.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

#include <cmath>

namespace {

constexpr double optionHeight = 1280;
constexpr double slideWidth = 400;

// A row of slides side by side, the first at x 100, on a screen as high as one option. The test
// moves the slides to their slots at once, as the level player does in time.
class SlideDraggableSpriteTest : public testing::Test {
protected:
    SlideDraggableSpriteTest() {
        // The scale is 720 / 1280 = 0.5625, so one screen pixel is about 1.78 slide units.
        // Distances given in pixels further down are multiplied by 1 / scaleY for this reason.
        layer->scaleX = layer->scaleY = stage.height / optionHeight;
        stage.root().add(layer);
    }

    void build(int numSlides, int numOptions, bool movable) {
        // The same list goes to each sprite and grows while they are built: the first gets it with
        // one slot in it. With fixed slides it stays empty.
        const auto slots = std::make_shared<std::vector<SlotRecord>>();
        for (int i = 0; i < numSlides; ++i) {
            const auto slide = std::make_shared<Slide>(i, std::to_string(i + 1), nullptr, !movable);
            for (int k = 0; k < numOptions; ++k) {
                const auto border =
                    std::make_shared<Picture>(Image::plain({}, {0, 0, slideWidth, optionHeight}));
                border->name = "border";
                const auto option = std::make_shared<Clip>();
                option->y = k * optionHeight;
                option->add(border);
                slide->options.emplace_back(k, std::to_string(k + 1), option);
            }
            const auto sprite = std::make_shared<SlideDraggableSprite>(slide, optionHeight);
            // A plain pointer that owns nothing; sprites and layer keep the sprite alive.
            slide->draggableSprite = sprite.get();
            sprite->x = 100 + i * slideWidth;
            sprite->scaledY = layer->scaleY;
            if (movable) slots->push_back({slide, static_cast<int>(sprite->x)});
            sprite->setXPositions(slots);
            sprite->setEnabled(true);
            sprite->onChange = [this] { told += "option "; };
            sprite->onPositionChangeEnd = [this] { told += "place "; };
            // A slide that is being dragged comes as except and must keep the place the pointer
            // gave it, while the others jump to their slots. Without one, all of them jump, the
            // mover too.
            sprite->onPositionChange = [this](bool, const SlideDraggableSprite* except) {
                told += except ? "passed " : "swapped ";
                for (const auto& sprite : sprites)
                    if (sprite.get() != except) sprite->x = sprite->posX();
            };
            layer->add(sprite);
            sprites.push_back(sprite);
        }
    }

    void frames(int count) {
        while (count-- > 0) stage.frame(stage.now() + 1.0 / 60);
    }

    // Pointer events in the units of the slides.
    void pointer(PointerAction action, double x, double y) {
        // Kept so that move() can add its step to it and release() can let go where the pointer
        // was last.
        at = {x, y};
        stage.pointer(action, x * layer->scaleX, y * layer->scaleY);
    }
    void press(double x, double y) { pointer(PointerAction::Press, x, y); }
    void release() { pointer(PointerAction::Release, at.x, at.y); }
    void move(double x, double y) { // a step of the pointer, and the frame that sees it
        pointer(PointerAction::Move, at.x + x, at.y + y);
        frames(1);
    }

    // The option that fills the screen; -1 when none does.
    int shown(int slide) const {
        // An option is as high as the screen, so the one whose top lies at screen y 0 fills it.
        // While the strip hangs between two options none matches.
        const auto& options = sprites[slide]->slide()->options;
        for (const Option& option : options)
            if (std::abs(option.content()->toScreen().y) < 1e-6) return option.index;
        return -1;
    }

    Stage stage{1280, 720};
    const NodeRef layer = std::make_shared<Node>();
    std::vector<std::shared_ptr<SlideDraggableSprite>> sprites;
    std::string told;
    Point at;
};

} // namespace

TEST_F(SlideDraggableSpriteTest, APictureThatReachesOverANeighbourLeavesItItsPresses) {
    build(2, 2, false);
    // The picture reaches from x -400 to 0 in the second slide, which is 100 to 500 on the layer
    // and so all over the first slide. The press at 300 hits both, and must turn the first.
    sprites[1]->slide()->options[0].content()->add(
        std::make_shared<Picture>(Image::plain({}, {-slideWidth, 0, slideWidth, optionHeight})));
    press(300, 1000);
    move(0, -800);
    release();
    frames(60);
    EXPECT_EQ(shown(0), 1);
    EXPECT_EQ(shown(1), 0);
}

TEST_F(SlideDraggableSpriteTest, TurnsToTheNextOptionAtMost) {
    build(1, 3, false);
    const double pixel = 1 / layer->scaleY;
    struct Case {
        const char* gesture;
        int before;
        double step; // of the pointer in each frame
        int steps, after;
    };
    // The steps given in pixel are slow drags: 10 of 9 make 90 pixels and fall back, 10 of 15 make
    // 150 and turn. The single steps are flicks, which turn for less: 150 units are about 84
    // pixels and enough, 105 units are about 59 and not.
    const Case cases[] = {
        {"a tap", 0, 0, 0, 0},
        {"slowly up by 150 pixels", 0, -15 * pixel, 10, 1},
        {"slowly down by 150 pixels, round the wheel", 0, 15 * pixel, 10, 2},
        {"slowly up from the last option, round the wheel", 2, -15 * pixel, 10, 0},
        {"slowly up by 90 pixels", 0, -9 * pixel, 10, 0},
        {"slowly up by nearly the whole screen", 1, -38 * pixel, 15, 2},
        {"a flick up by less than 100 pixels", 0, -150, 1, 1},
        {"a flick up, as fast as can be", 0, -1000, 1, 1},
        {"a flick down, round the wheel", 0, 150, 1, 2},
        {"a flick of a single short step", 1, -105, 1, 1},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.gesture);
        sprites[0]->slide()->optionSelectedIndex = expected.before;
        sprites[0]->updateSelection();
        told.clear();

        // Begins near the edge that it moves away from, so that even the longest drags stay on the
        // slide: 15 steps of 38 pixels are about 1013 units, from 1200 to 187.
        press(200, expected.step < 0 ? 1200 : 100);
        move(0, 0); // the strip follows from the first move on
        for (int i = 0; i < expected.steps; ++i) move(0, expected.step);
        release();
        EXPECT_EQ(sprites[0]->slide()->optionSelectedIndex, expected.after);
        // Letting go reports once even if the option is still the old one, as after a tap.
        EXPECT_EQ(told, "option ");
        frames(60);
        EXPECT_EQ(shown(0), expected.after);
    }
}

TEST_F(SlideDraggableSpriteTest, StripFollowsTheFingerAndSettlesSoftly) {
    build(1, 3, false);
    press(200, 700);
    move(0, 50);
    EXPECT_DOUBLE_EQ(sprites[0]->slide()->options[0].content()->toScreen().y, 50 * layer->scaleY);
    // The last option hangs one height above the first, at 50 - 1280 = -1230 units, so that a drag
    // downwards uncovers it and not a gap.
    EXPECT_DOUBLE_EQ(sprites[0]->slide()->options[2].content()->toScreen().y,
                     (50 - optionHeight) * layer->scaleY);
    release();
    const double before = sprites[0]->container->y;
    frames(1);
    // The strip is 50 units from its rest and goes an eighth of the way less one unit: -49 * 0.125
    // = -6.125 in the first frame.
    EXPECT_DOUBLE_EQ(sprites[0]->container->y, before + (-50 + 1) * 0.125);
}

TEST_F(SlideDraggableSpriteTest, SwapsWithTheNeighbourThatItHasHalfCovered) {
    struct Case {
        int slide;
        double by; // how far it is dragged
        double x;  // where that brings it
        std::string dragged, released;
        std::vector<std::uint32_t> positions;
    };
    // The slots are at 100, 500, 900 and 1300. At 701 slide 1 is closer to 900 than to 500, yet
    // the neighbour gives way at 702, not at 701; letting go at 701 swaps them all the same. The
    // outer slots are limits: -80 leaves slide 0 at 100, and 450 takes slide 2 from 900 to 1300,
    // not to 1350.
    const Case cases[] = {
        {1, 201, 701, "", "swapped place ", {0, 2, 1, 3}}, // nearer to the next slot, but not yet
        {1, 202, 702, "passed ", "place ", {0, 2, 1, 3}},
        {1, 199, 699, "", "place ", {0, 1, 2, 3}},
        {1, -201, 299, "", "swapped place ", {1, 0, 2, 3}},
        {1, -202, 298, "passed ", "place ", {1, 0, 2, 3}},
        {0, -80, 100, "", "place ", {0, 1, 2, 3}},
        {2, 450, 1300, "passed ", "place ", {0, 1, 3, 2}},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.by);
        // Each case needs a fresh row; the slides of the last one would otherwise stay on the
        // layer and take presses.
        sprites.clear();
        layer->removeAll();
        build(4, 1, true);

        const auto& sprite = sprites[expected.slide];
        press(sprite->x + 100, 600);
        told.clear();
        move(expected.by, 0);
        EXPECT_DOUBLE_EQ(sprite->x, expected.x);
        EXPECT_EQ(told, expected.dragged);
        told.clear();
        release();
        EXPECT_EQ(told, expected.released);
        frames(9); // an eighth of a second, and the frame in which the glide starts
        for (int i = 0; i < 4; ++i) {
            EXPECT_EQ(sprites[i]->slide()->position, expected.positions[i]);
            EXPECT_EQ(sprites[i]->x, 100 + expected.positions[i] * slideWidth);
        }
    }
}

TEST_F(SlideDraggableSpriteTest, GestureGoesTheWayThatIsClearFirst) {
    build(2, 3, true);
    const double pixel = 1 / layer->scaleY;
    struct Case {
        const char* gesture;
        double x, y;
        bool staysTurned, staysAside; // while the pointer rests there
        std::string told;
    };
    // Up to 20 slide units sideways and 40 screen pixels (about 71 units) up or down the direction
    // is open; one more of either decides it. If one move passes both, up or down wins. As long as
    // nothing is decided, the release reports both.
    const Case cases[] = {
        {"a tap", 0, 0, false, false, "option place "},
        {"not clear yet", 20, 40 * pixel, true, true, "option place "},
        {"sideways", 21, 40 * pixel, false, true, "place "},
        {"up or down", 20, 41 * pixel, true, false, "option "},
        {"both at once", 21, 41 * pixel, true, false, "option "},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.gesture);
        const SlideDraggableSprite& sprite = *sprites[0];
        told.clear();
        press(200, 600);
        if (expected.x > 0) move(expected.x, expected.y);
        // A second of rest lets the direction that lost glide back while the pointer is still
        // down, so the next two checks tell which one was kept.
        frames(60);
        EXPECT_EQ(shown(0) != 0, expected.staysTurned);
        EXPECT_EQ(sprite.x != 100, expected.staysAside);
        release();
        EXPECT_EQ(told, expected.told);
        frames(60);
        EXPECT_EQ(shown(0), 0);
        EXPECT_EQ(sprite.x, 100);
        EXPECT_EQ(sprite.slide()->optionSelectedIndex, 0);
    }
}

TEST_F(SlideDraggableSpriteTest, OptionsStoppedOnTheirWayGoOnWhenTheSlideIsMoved) {
    build(2, 3, true);
    press(200, 600);
    move(0, -400);
    release();
    frames(1);
    press(200, 600); // stops them
    frames(5);
    // The strip still hangs between two options, so the sideways drag begins with a turn
    // unfinished. That turn must end at option 1 and not be lost.
    EXPECT_EQ(shown(0), -1);
    // 30 units are more than the 20 that make a gesture a sideways one.
    move(30, 0);
    release();
    frames(60);
    EXPECT_EQ(shown(0), 1);
    EXPECT_EQ(sprites[0]->slide()->optionSelectedIndex, 1);
}

TEST_F(SlideDraggableSpriteTest, LeavingTheSlideLetsGoOfIt) {
    build(2, 3, false);
    press(200, 600);
    move(0, -150);
    move(0, -50);
    told.clear();
    // This brings the pointer to x 600, and the second slide reaches from 500 to 900. Leaving
    // counts as letting go, so the report comes here and release() must not repeat it.
    move(400, 0); // onto the neighbour
    EXPECT_EQ(told, "option ");
    move(0, 300);
    release();
    EXPECT_EQ(told, "option ");
    frames(60);
    EXPECT_EQ(shown(0), 1);
    // The pointer moved 300 units across the neighbour, but was pressed elsewhere, so it must not
    // turn.
    EXPECT_EQ(shown(1), 0);
}

TEST_F(SlideDraggableSpriteTest, TakesNoPressesUnlessEnabled) {
    build(2, 3, true);
    press(200, 600);
    move(0, -150);
    // Disabled in the middle of a drag, the sprite gives the gesture up without a report, and
    // updateSelection() brings back the chosen option. The rest of the drag and the next press
    // must then do nothing.
    sprites[0]->setEnabled(false);
    sprites[0]->updateSelection();
    move(0, -150);
    release();
    press(200, 600);
    move(150, 0);
    release();
    frames(60);
    EXPECT_EQ(told, "");
    EXPECT_EQ(shown(0), 0);
    EXPECT_EQ(sprites[0]->x, 100);
}

TEST_F(SlideDraggableSpriteTest, RemoteStepsAddUpAndEndAtTheEdges) {
    build(3, 3, true);
    SlideDraggableSprite& sprite = *sprites[2];
    const auto option = [&] { return sprite.slide()->optionSelectedIndex; };
    // Options go round: one step back from 0 is 2, and one step on from 2 is 0.
    sprite.changeOptionWithIncrement(-1);
    EXPECT_EQ(option(), 2);
    frames(60);
    EXPECT_EQ(shown(2), 2);
    sprite.changeOptionWithIncrement(1);
    frames(1);
    EXPECT_LT(sprite.container->y, -2 * optionHeight); // upwards, round the wheel
    // Comes while the strip is still on its way from 2 to 0. The step counts from the option
    // already chosen, not from what is seen, so it ends at 1.
    sprite.changeOptionWithIncrement(1);
    EXPECT_EQ(option(), 1);
    frames(60);
    EXPECT_EQ(shown(2), 1);

    told.clear();
    // The slide is at the last place, and places, unlike options, don't go round.
    sprite.changePositionWithIncrement(1);
    EXPECT_EQ(told, "");
    sprite.changePositionWithIncrement(-1);
    EXPECT_EQ(told, "swapped ");
    EXPECT_EQ(sprite.slide()->position, 1u);
    EXPECT_EQ(sprite.x, 500);
    EXPECT_EQ(sprites[1]->x, 900);
    // The order of the children stays as built, though the two slides have swapped places.
    EXPECT_EQ(layer->children().back(), sprites[2]);
    EXPECT_EQ(layer->children()[1], sprites[1]);

    sprites.clear();
    // With one option and a fixed slide neither step has anywhere to go, so told still holds only
    // the word from before.
    build(1, 1, false);
    sprites[0]->changeOptionWithIncrement(1);
    sprites[0]->changePositionWithIncrement(1);
    EXPECT_EQ(told, "swapped ");
}
