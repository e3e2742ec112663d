// An Option is one of the pictures that a slide can show. Some options have several states, which
// the clips of a level choose; each is a frame of the option's `elements`.
#pragma once

#include "stage/Clip.h"

#include <cstdint>
#include <memory>
#include <string>

class Option {
public:
    explicit Option(std::uint32_t index, std::string id = {}, std::shared_ptr<Clip> content = {});

    std::uint32_t index;               // from 0
    std::string id;                    // the option's number as text, from "1"
    std::uint32_t numAlternatives = 1; // how many states its content has

    const std::shared_ptr<Clip>& content() const { return clip; }
    void setContent(std::shared_ptr<Clip> content);

    // From 1 to `numAlternatives`; what lies beyond is held within.
    std::uint32_t state() const { return chosen; }
    void setState(std::uint32_t state);
    void resetState();

    // What belongs to arranging the slides: the option's elements and its border.
    void hideElements() { setElementsVisible(false); }
    void showElements() { setElementsVisible(true); }

    // The level's extra, wherever the option holds it.
    void hideExtra() { setExtraVisible(false); }
    void showExtra() { setExtraVisible(true); }

private:
    std::shared_ptr<Clip> elements() const;
    void setElementsVisible(bool visible);
    void setExtraVisible(bool visible);

    std::shared_ptr<Clip> clip;
    std::uint32_t chosen = 1;
};
