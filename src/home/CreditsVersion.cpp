/*
 * Sets the version as a centred row of letter pictures, once, at the first showing. The text has
 * to be set before then, and the ClassSpace, held by reference, has to live until then.
 */
#include "home/CreditsVersion.h"

namespace {

constexpr double gap = 5, space = 18; // between letters, and between words

// The game itself can't write: each letter is a picture.
NodeRef pictureOf(char letter, const ClassSpace& classes) {
    const NodeRef picture = classes.make(std::string("letter/") + letter);
    // A character without a picture becomes a question mark; if that is missing too, `write` skips
    // the character and leaves no space.
    return picture ? picture : classes.make("letter/?");
}

} // namespace

CreditsVersion::CreditsVersion(const ClassSpace& classes)
    : firstShowing(shown.listen([this, &classes] {
        firstShowing = nullptr;
        if (!version.empty()) write(classes);
    })) {}

void CreditsVersion::write(const ClassSpace& classes) {
    double width = 0;
    for (const char letter : "v." + version) {
        if (letter == ' ') {
            width += space;
        } else if (const NodeRef picture = pictureOf(letter, classes)) {
            const Rect ink = picture->bounds();
            // Lines up the visible edge rather than the origin: letters 10 and 12 wide begin at 0
            // and 15.
            picture->x = width - ink.x;
            width += ink.width + gap;
            add(picture);
        }
    }
    for (const NodeRef& picture : children()) picture->x -= width / 2;
}
