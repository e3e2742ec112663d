#include "tools/packer/theatre/Wardrobe.h"

#include <cmath>

Wardrobe::Wardrobe(Art& art, std::string codename)
    : art(art)
    , codename(std::move(codename)) {}

std::string Wardrobe::symbol(const std::string& name, double width) const {
    // Rounded up, so that no gap shows between panels that share the stage.
    const std::string panel = name + "/" + std::to_string(int(std::ceil(width)));
    for (const std::string& each : {codename + "/" + name, name, codename + "/" + panel, panel})
        if (art.has(each)) return each;
    return {};
}
