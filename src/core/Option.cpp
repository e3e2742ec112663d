#include "core/Option.h"

#include <algorithm>
#include <cmath>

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
    clip = std::move(content);
    alternatives = 1;
    if (!clip) return;
    if (const auto elements = clip->child<Clip>("elements")) alternatives = elements->totalFrames();

    // The options stand right below each other: a border one unit lower keeps the next one's from
    // showing at the edge of the screen.
    if (const NodeRef border = clip->child("border"))
        border->setHeight(std::floor(border->height() - 1 + 0.5));
}

void Option::setState(std::uint32_t state) {
    chosen = std::clamp(state, 1u, alternatives);
    if (!clip) return;
    if (const auto elements = clip->child<Clip>("elements")) elements->gotoAndStop(chosen);
}

void Option::resetState() {
    if (chosen != 1) setState(1);
}

void Option::setElementsVisible(bool visible) {
    if (!clip) return;
    setVisible(*clip, "elements", visible);
    setVisible(*clip, "border", visible);
}

void Option::setExtraVisible(bool visible) {
    if (!clip) return;
    setVisible(*clip, "extra", visible);
    if (const auto elements = clip->child<Clip>("elements"))
        setVisible(*elements, "extra", visible);
}
