// The LevelBoard is what all levels are played on: the layer that shows the scene and its clips,
// with the arrows and the buttons above it, and the effects that shake and wind the picture.
#pragma once

#include "player/LevelButtons.h"
#include "player/SelectionArrows.h"
#include "utils/LevelPlayerEffects.h"

class LevelBoard : public Node {
public:
    explicit LevelBoard(const GameShell& shell);

    const NodeRef containerLevel;
    const std::shared_ptr<LevelButtons> buttons;
    const std::shared_ptr<SelectionArrows> arrows;
    LevelPlayerEffects effects;

private:
    std::vector<Listener> listeners;
};
