// The Scenery is what a level shows while nothing plays: its background, its initial states, and
// its slides with their options.
#pragma once

#include "tools/packer/theatre/Wardrobe.h"

class Scenery {
public:
    Scenery(const Scene& scene, Art& art, PackageContent& package);

    // Puts everything into the package, under the root that the game looks for.
    void build();

private:
    using States = std::vector<std::vector<Prop>>;

    std::string addBackground();
    std::string addSlide(std::size_t number);
    std::string addOption(const SceneSlide& slide, const SceneOption& option,
                          const std::string& name);
    std::string addStates(const States& states, const std::string& name, double width = stageWidth);
    std::string add(const std::string& name, Timeline timeline);
    Part part(const Prop& prop, double width);

    const Scene& scene;
    const Wardrobe wardrobe;
    PackageContent& package;
    const bool glass; // the slides show what stands behind them
};
