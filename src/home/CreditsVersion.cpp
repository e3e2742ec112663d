#include "home/CreditsVersion.h"

// The game itself can't write: each letter is a picture, and what has none is left out.
CreditsVersion::CreditsVersion(const ClassSpace& classes, const std::string& version) {
    if (version.empty()) return;
    constexpr double gap = 5;
    double width = 0;
    for (const char letter : "v." + version) {
        const NodeRef picture = classes.make(std::string("letter/") + letter);
        if (!picture) continue;
        const Rect ink = picture->bounds();
        picture->x = width - ink.x;
        width += ink.width + gap;
        add(picture);
    }
    for (const NodeRef& picture : children()) picture->x -= width / 2;
}
