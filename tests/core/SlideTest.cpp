/*
 * Checks how options and slides steer the clips that show them. The fixture builds one clip out of
 * named symbols, and the tests wrap it in an Option or put it into a Slide. They then look at the
 * same clip through the fixture's own pointers, to see what a call did to its frame or to what is
 * visible. An empty clip stands beside it where a slide must cope with an option that lacks these
 * parts.
 */
#include "core/Slide.h"

#include "stage/ClassSpace.h"

#include <gtest/gtest.h>

namespace {

// An option with three states and a border, and the level's extra once beside them, once in them.
class SlideTest : public testing::Test {
protected:
    SlideTest() {
        const auto still = [](std::string name, std::string symbol, int shows = 0) {
            return Part{std::move(name), std::move(symbol), 1, 3, {Pose{.shows = shows}}};
        };
        classes.define("border", Image::plain({}, {0, 0, 400, 1280}));
        classes.define("extra", Image::plain({}, {0, 0, 10, 10}));
        classes.define("elements", std::make_shared<Timeline>(
                                       Timeline{.frames = 3, .parts = {still("extra", "extra")}}));
        // The child names "elements", "border" and "extra" matter: the slide's hide and show calls
        // are checked against the children of these names.
        classes.define("opt", std::make_shared<Timeline>(Timeline{
                                  .parts = {still("elements", "elements"),
                                            still("border", "border"), still("extra", "extra")}}));
        content = classes.makeClip("opt");
        elements = content->child<Clip>("elements");
        elements->stop();
    }

    ClassSpace classes;
    std::shared_ptr<Clip> content, elements;
};

} // namespace

TEST_F(SlideTest, OptionShowsItsStateWithinItsAlternatives) {
    Option option(0, "1", content);
    // The border is defined with 1280, and measures one less once an option has the clip.
    EXPECT_EQ(content->child("border")->height(), 1279);
    // A state outside 1 to 3 is brought to the nearer end, 0 to 1 and 7 to 3, and the frame of
    // "elements" follows the state.
    for (const auto& [wanted, state] : {std::pair{0u, 1u}, {2u, 2u}, {7u, 3u}}) {
        option.setState(wanted);
        EXPECT_EQ(option.state(), state);
        EXPECT_EQ(elements->currentFrame(), int(state));
    }
    option.resetState();
    EXPECT_EQ(elements->currentFrame(), 1);

    // Moves the clip without the option's knowledge. A reset that finds the state at 1 already
    // must leave the clip alone, so frame 2 stays.
    elements->gotoAndStop(2);
    option.resetState(); // is in state 1 already
    EXPECT_EQ(elements->currentFrame(), 2);

    EXPECT_EQ(option.numAlternatives, 3u);
    // With an empty clip, and with no clip at all, state 1 is the only one left, so asking for 5
    // gives 1.
    for (const auto& plain : {std::make_shared<Clip>(), {}}) {
        option.setContent(plain);
        option.setState(5);
        EXPECT_EQ(option.state(), 1u);
    }
}

TEST_F(SlideTest, HidesWhatBelongsToArrangingAndItsExtras) {
    Slide slide(0, "1", nullptr, true);
    slide.options.emplace_back(0, "1", content);
    slide.options.emplace_back(1, "2", std::make_shared<Clip>()); // holds none of it
    const NodeRef border = content->child("border"), extra = content->child("extra");

    slide.hideOptionsElements();
    // Hiding the elements leaves the extra beside them visible; hideExtra then takes both extras,
    // the inner one too.
    EXPECT_FALSE(elements->visible || border->visible);
    EXPECT_TRUE(extra->visible);
    slide.hideExtra();
    EXPECT_FALSE(extra->visible || elements->child("extra")->visible);
    slide.showOptionsElements();
    slide.showExtra();
    EXPECT_TRUE(elements->visible && border->visible && extra->visible &&
                elements->child("extra")->visible);
}

TEST_F(SlideTest, ResetsToItsStart) {
    Slide slide(2, "3", nullptr, false);
    slide.options.emplace_back(0, "1", content);
    slide.options.emplace_back(1, "2", std::make_shared<Clip>());
    EXPECT_EQ(slide.position, 2u);

    // Everything is moved off its start, so that reset has something to undo: the position returns
    // to the constructor's 2, the selection goes to firstOptionSelectedIndex, and state 3 goes
    // back to 1.
    slide.firstOptionSelectedIndex = 1;
    slide.position = 0;
    slide.options[0].setState(3);
    slide.reset();
    EXPECT_EQ(slide.position, 2u);
    EXPECT_EQ(slide.selectedOption(), &slide.options[1]);
    EXPECT_EQ(slide.options[0].state(), 1u);
    // An index of -1 stands for no selection, and gives a null pointer.
    slide.optionSelectedIndex = -1;
    EXPECT_EQ(slide.selectedOption(), nullptr);

    // The second option's clip has no other owner, so it shows whether clear lets go of it. The
    // first one's is also held by the fixture and would live on.
    const std::weak_ptr<Clip> second = slide.options[1].content();
    slide.clear();
    EXPECT_TRUE(slide.options.empty() && second.expired());
}
