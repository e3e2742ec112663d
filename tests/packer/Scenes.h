// Scenes without pictures, for the cues of levels that only exist in a test.
#pragma once

#include "tools/packer/level/Scene.h"

// Slides that have so many options each. Every option has as many states as the level has.
inline Scene sceneOf(const std::vector<int>& options, int states = 1, bool fixed = true) {
    Scene scene;
    scene.codename = "meadow";
    scene.initialStates.resize(states);
    for (const int count : options) {
        SceneSlide slide;
        slide.fixed = fixed;
        slide.options.resize(count);
        for (SceneOption& option : slide.options) option.states.resize(states);
        scene.slides.push_back(slide);
    }
    return scene;
}
