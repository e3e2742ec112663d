// The answer of a level, as its package tells it: how the slides are to be arranged in each play,
// one after the other, to win the level. Where an extra hides, it is found on the way.
#pragma once

#include "core/Level.h"
#include "player/LevelScene.h"

using Slides = std::vector<std::shared_ptr<Slide>>; // from slide 1 up

// The shortest answer, and of those that lead to a certain last state, where one is asked for.
// Empty when the level can't be won.
std::vector<LevelScene::Arrangement> findAnswer(const Level& level, const Slides& slides,
                                                std::uint32_t lastState = 0);
