/*
 * Passes what is asked of a slide on to all its options, and keeps the one shown as an index into
 * them.
 */
#include "core/Slide.h"

#include <utility>

Slide::Slide(std::uint32_t index, std::string id, std::shared_ptr<Clip> content, bool fixedPosition)
    : index(index)
    , id(std::move(id))
    , content(std::move(content))
    , position(index)
    , fixedPosition(fixedPosition) {}

const Option* Slide::selectedOption() const {
    // An index past the last option makes at() throw.
    return optionSelectedIndex >= 0 && !options.empty() ? &options.at(optionSelectedIndex)
                                                        : nullptr;
}

void Slide::reset() {
    position = index;
    optionSelectedIndex = firstOptionSelectedIndex;
    for (Option& option : options) option.resetState();
}

void Slide::clear() {
    // The selected index stays as it is; selectedOption() gives null afterwards because the list
    // is empty.
    options.clear();
    content = nullptr;
}

void Slide::hideOptionsElements() {
    for (Option& option : options) option.hideElements();
}

void Slide::showOptionsElements() {
    for (Option& option : options) option.showElements();
}

void Slide::hideExtra() {
    for (Option& option : options) option.hideExtra();
}

void Slide::showExtra() {
    for (Option& option : options) option.showExtra();
}
