/*
 * Turns a prop of a scene into a part with a single pose. The picture's name is first resolved to
 * a symbol in the art, which then gives the frame to show. Names or labels not found are reported
 * through the prop's line.
 */
#include "tools/packer/theatre/Wardrobe.h"

#include <cmath>

namespace {

// Clips with labels or moves wait to be told what to show; the others play by themselves.
int frameOf(const Prop& prop, const std::string& symbol, Art& art) {
    const Timeline* const timeline = art.timeline(symbol);
    if (prop.shows.empty()) return timeline && !timeline->labels.empty() ? 1 : 0;
    const std::optional<int> frame = art.frame(symbol, prop.shows);
    // This must not return, since the empty frame would be read next.
    if (!frame) prop.line.fail("a label that " + prop.symbol + " has instead of " + prop.shows);
    return *frame;
}

} // namespace

// Art is held by reference, so it has to outlive the Wardrobe.
Wardrobe::Wardrobe(Art& art, std::string codename)
    : art(art)
    , codename(std::move(codename)) {}

std::string Wardrobe::symbol(const std::string& name, double width) const {
    const std::string panel = Wardrobe::panel(name, width);
    // The first match wins: exact names come before panels, and the level's own before the shared
    // one.
    for (const std::string& each : {codename + "/" + name, name, codename + "/" + panel, panel})
        if (art.has(each)) return each;
    return {};
}

// A little wider, so that no gap shows where panels meet between two pixels.
std::string Wardrobe::panel(const std::string& name, double width) {
    // A wall at width 100.4 rounds to 100 and gives wall/102.
    return name + "/" + std::to_string(std::lround(width) + 2);
}

Part Wardrobe::part(const Prop& prop, double width) const {
    const std::string symbol = this->symbol(prop.symbol, width);
    if (symbol.empty()) prop.line.fail("a picture that there is instead of " + prop.symbol);
    Pose pose;
    pose.shows = frameOf(prop, symbol, art);
    pose.x = static_cast<float>(prop.x);
    pose.y = static_cast<float>(prop.y);
    pose.z = static_cast<float>(prop.depth);
    // Only the horizontal scale turns negative, which mirrors the picture left to right.
    pose.scaleX = static_cast<float>(prop.flipped ? -prop.scale : prop.scale);
    pose.scaleY = static_cast<float>(prop.scale);
    pose.rotation = static_cast<float>(prop.rotation);
    return {prop.name, symbol, 1, 1, {pose}};
}
