/*
 * Checks how the text of a scene is spread over its states, and how the key of an arrangement is
 * split into states, slides and options.
 */
#include "packer/Scenes.h"
#include "tools/packer/level/Arrangement.h"

#include <gtest/gtest.h>

TEST(SceneText, SharesThingsBetweenStates) {
    const DataNode text = DataNode::read(R"(
slide
	state 2-3
		sea 0 1100 turning 45
	option
		crab 100 1100
		state 1 3
			shell 300 1100
)",
                                         "scene");
    const Scene scene = Scene::read(text, "beach");
    std::vector<std::string> shown;
    for (const auto& state : scene.slides[0].options[0].states) {
        std::string names;
        for (const Prop& prop : state) names += prop.name + ' ';
        shown.push_back(names);
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"crab shell ", "crab sea ", "crab sea shell "}));
    // The turn grows from state to state: the sea has 0 in state 2, where it first appears, and 45
    // in state 3.
    EXPECT_EQ(scene.slides[0].options[0].states[1][1].rotation, 0);
    EXPECT_EQ(scene.slides[0].options[0].states[2][1].rotation, 45);
}

// "1310" is option 3 in state 10 of slide 1.
TEST(ArrangementKey, MayHaveStatesWithTwoDigits) {
    // Keys count from 1 and the fields from 0, so 2110, option 1 of slide 2, gives option 0.
    const Arrangement arrangement(sceneOf({3, 3}, 14), "10_1310_2110");
    EXPECT_EQ(arrangement.initialState, 9u);
    EXPECT_EQ(arrangement.slots[0].option, 2u);
    EXPECT_EQ(arrangement.slots[0].state, 9u);
    EXPECT_EQ(arrangement.slots[1].option, 0u);
}
