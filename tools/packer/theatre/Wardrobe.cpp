#include "tools/packer/theatre/Wardrobe.h"

#include <cmath>

Wardrobe::Wardrobe(Art& art, std::string codename)
    : art(art)
    , codename(std::move(codename)) {}

std::string Wardrobe::symbol(const std::string& name, double width) const {
    // A little wider, so that no gap shows where panels meet between two pixels.
    const std::string panel = name + "/" + std::to_string(std::lround(width) + 2);
    for (const std::string& each : {codename + "/" + name, name, codename + "/" + panel, panel})
        if (art.has(each)) return each;
    return {};
}
