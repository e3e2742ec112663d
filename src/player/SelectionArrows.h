// The SelectionArrows show which slides of a level can be turned and which can be moved. They mark
// the slots, not the slides, and only give a hint: a press goes through them to the slide.
#pragma once

#include "player/LevelScene.h"

class SelectionArrows : public Node {
public:
    explicit SelectionArrows(const GameShell& shell);

    void addSelectionArrows(const LevelScene& scene);

private:
    void put(const char* symbol, const char* name, std::size_t slot, Point at, double rotation);

    const GameShell& shell;
};
