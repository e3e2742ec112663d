#include "core/Option.h"

#include <algorithm>

namespace {

void setVisible(const Clip& clip, std::string_view child, bool visible) {
    if (const NodeRef node = clip.child(child)) node->visible = visible;
}

} // namespace

Option::Option(std::uint32_t index, std::string id, std::shared_ptr<Clip> content)
    : index(index)
    , id(std::move(id))
    , clip(std::move(content)) {
    // The options stand right below each other: a border one unit lower keeps the next one's from
    // showing at the edge of the screen.
    if (const NodeRef border = clip->child("border"))
        border->setHeight(nearest(border->height() - 1));
}

void Option::setState(std::uint32_t state) {
    const auto elements = clip->child<Clip>("elements");
    const std::uint32_t states = elements ? elements->totalFrames() : 1;
    chosen = std::clamp(state, 1u, states);
    if (elements) elements->gotoAndStop(chosen);
}

void Option::resetState() {
    if (chosen != 1) setState(1);
}

void Option::setElementsVisible(bool visible) {
    setVisible(*clip, "elements", visible);
    setVisible(*clip, "border", visible);
}

void Option::setExtraVisible(bool visible) {
    setVisible(*clip, "extra", visible);
    if (const auto elements = clip->child<Clip>("elements"))
        setVisible(*elements, "extra", visible);
}
