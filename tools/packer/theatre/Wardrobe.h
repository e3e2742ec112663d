// The Wardrobe finds what a level's texts mean by the name of a picture: one of the level's own,
// one that all levels share, or a panel, which comes in the width that it has to fill.
#pragma once

#include "tools/packer/Stage.h"
#include "tools/packer/art/Art.h"
#include "tools/packer/level/Scene.h"

class Wardrobe {
public:
    Wardrobe(Art& art, std::string codename);

    // The symbol; empty when there is none. Panels are as wide as the stage unless told otherwise.
    std::string symbol(const std::string& name, double width = stageWidth) const;

    // The symbol of a panel in the width that it has to fill.
    static std::string panel(const std::string& name, double width);

    // What the scene says of a picture, as a clip has it; fails at the prop's line.
    Part part(const Prop& prop, double width = stageWidth) const;

    Art& art;
    const std::string codename;
};
