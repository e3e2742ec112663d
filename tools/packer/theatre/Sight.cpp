/*
 * Measures how much of a role's box lies under the buttons or off the stage, and works out how to
 * move a box clear of both. `outOfSight` goes through the roles of an act, has `calledInReport`
 * choose and name those that matter, and has `stays` look for a long enough run of bad frames. All
 * of it rests on `overlap`.
 */
#include "tools/packer/theatre/Sight.h"

#include "tools/packer/theatre/Bubbles.h"
#include "tools/packer/theatre/Portals.h"

#include <algorithm>

namespace {

constexpr Rect pauseButton{2046, 19, 192, 192};
constexpr Rect rewindButton{2046, 1069, 192, 192};
constexpr Rect rewindButtonOfTV{1996, 1028, 192, 192};

constexpr int halfASecond = 15; // frames

// Up to a corner or a pair of shoes, nothing is lost.
constexpr double harmless = 0.05, harmlessOnTV = 0.2;

double shareIn(const Rect& box, const Rect& area) {
    // Divides by the box's area, so the box mustn't be empty. `stays` makes sure of that first.
    return overlap(box, area) / (box.width * box.height);
}

bool underAButton(const Rect& box) {
    return shareIn(box, pauseButton) > harmless || shareIn(box, rewindButton) > harmless ||
           shareIn(box, rewindButtonOfTV) > harmlessOnTV;
}

bool offTheStage(const Rect& box) {
    return shareIn(box, wholeStage) < 1 - harmless;
}

// `since` is where the present run began. A run from frame 10 is long enough in frame 24, as 24 -
// 10 + 1 is 15. Any frame that doesn't fit starts the count afresh, so two runs of 14 don't add
// up.
bool stays(const Act& act, const Role& role, bool (*so)(const Rect&)) {
    for (int frame = 1, since = 1; frame <= act.frames; ++frame) {
        const Rect box = act.boxOf(role, frame);
        if (box.empty() || !so(box)) since = frame + 1;
        if (frame - since + 1 >= halfASecond) return true;
    }
    return false;
}

// Empty for a role that needn't be seen.
std::string calledInReport(const Role& role) {
    if (role.name == "hero") return "the hero";
    if (isPortal(role)) return "a portal";
    // Asked before the layer, or a balloon or tail in the layer of the bubbles would be reported
    // as a bubble.
    if (role.symbol == balloonSymbol || role.symbol == tailSymbol)
        return ""; // the face in it counts
    return role.layer == Role::bubbles || role.symbol.starts_with("bubble/") ? "a bubble" : "";
}

} // namespace

double overlap(const Rect& one, const Rect& other) {
    const double width = std::min(one.right(), other.right()) - std::max(one.x, other.x);
    const double height = std::min(one.bottom(), other.bottom()) - std::max(one.y, other.y);
    // Each side is held at 0 by itself, since two negative ones would multiply to a positive area.
    return std::max(0., width) * std::max(0., height);
}

Point wayIntoSight(const Rect& box) {
    Rect moved = box;
    // The box must be no larger than the stage, as `clamp` needs its lower bound not to exceed the
    // upper.
    moved.x = std::clamp(box.x, 0., stageWidth - box.width);
    moved.y = std::clamp(box.y, 0., stageHeight - box.height);
    for (const Rect& button : {pauseButton, rewindButton.unite(rewindButtonOfTV)}) {
        if (overlap(moved, button) == 0) continue;
        // The way left is negative. A box that ends at 2100 and begins at a height of 100 has to
        // go 54 left or 111 down to clear the pause button, so it goes left.
        const double left = button.x - moved.right();
        const double upOrDown =
            button.y > stageHeight / 2 ? button.y - moved.bottom() : button.bottom() - moved.y;
        if (std::abs(left) < std::abs(upOrDown))
            moved.x += left;
        else
            moved.y += upOrDown;
    }
    return {moved.x - box.x, moved.y - box.y};
}

std::set<std::string> outOfSight(const Act& act) {
    std::set<std::string> hidden;
    for (const Role& role : act.roles) {
        const std::string what = calledInReport(role);
        if (what.empty()) continue;
        // Being a set, it names two portals under buttons just once.
        if (stays(act, role, underAButton)) hidden.insert(what + " under a button");
        if (role.name != "hero" && stays(act, role, offTheStage))
            hidden.insert(what + " off the stage");
    }
    return hidden;
}
