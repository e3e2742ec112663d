// A Slide is one of the panels that a level is cut into. The player turns its options and, unless
// it is fixed, moves it to another slot.
#pragma once

#include "core/Option.h"

#include <vector>

class SlideDraggableSprite;

class Slide {
public:
    explicit Slide(std::uint32_t index, std::string id = {}, std::shared_ptr<Clip> content = {},
                   bool fixedPosition = false);

    std::uint32_t index; // from 0; also the slot in which the slide starts
    std::string id;      // the slide's number as text, from "1"
    std::shared_ptr<Clip> content;
    std::vector<Option> options;
    std::int32_t firstOptionSelectedIndex = 0; // shown when the level starts
    std::int32_t optionSelectedIndex = 0;      // shown now; below 0 for none
    std::uint32_t position;                    // the slot that it stands in, 0 at the left
    bool fixedPosition;
    SlideDraggableSprite* draggableSprite = nullptr; // which shows the slide while it is arranged

    // The option shown now; a null pointer for none.
    const Option* selectedOption() const;

    // Back to its own slot, its first option and every option's first state.
    void reset();

    // Lets go of its clip and its options; they stay wherever they are shown.
    void clear();

    void hideOptionsElements();
    void showOptionsElements();
    void hideExtra();
    void showExtra();
};
