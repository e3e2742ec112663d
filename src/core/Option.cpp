/*
 * Keeps an option's chosen state in step with the frame on which its `elements` clip stands, and
 * shows or hides named children of its content, passing over those that it lacks.
 */
#include "core/Option.h"

#include <algorithm>

namespace {

void setVisible(const Clip& clip, std::string_view child, bool visible) {
    if (const NodeRef node = clip.child(child)) node->visible = visible;
}

} // namespace

Option::Option(std::uint32_t index, std::string id, std::shared_ptr<Clip> content)
    : index(index)
    , id(std::move(id)) {
    setContent(std::move(content));
}

void Option::setContent(std::shared_ptr<Clip> content) {
    // The clip goes in first, since elements() looks inside it.
    clip = std::move(content);
    numAlternatives = elements() ? elements()->totalFrames() : 1;
    if (!clip) return;
    // The options stand right below each other: a border one unit lower keeps the next one's from
    // showing at the edge of the screen.
    if (const NodeRef border = clip->child("border"))
        border->setHeight(nearest(border->height() - 1));
}

void Option::setState(std::uint32_t state) {
    // With three frames, 0 becomes 1 and 5 becomes 3; the clamp needs `numAlternatives` to be at
    // least 1.
    chosen = std::clamp(state, 1u, numAlternatives);
    if (elements()) elements()->gotoAndStop(chosen);
}

void Option::resetState() {
    if (chosen != 1) setState(1);
}

std::shared_ptr<Clip> Option::elements() const {
    return clip ? clip->child<Clip>("elements") : nullptr;
}

// Needs a clip. The border is a child beside `elements`, so it has to be switched separately.
void Option::setElementsVisible(bool visible) {
    setVisible(*clip, "elements", visible);
    setVisible(*clip, "border", visible);
}

void Option::setExtraVisible(bool visible) {
    setVisible(*clip, "extra", visible);
    if (elements()) setVisible(*elements(), "extra", visible);
}
