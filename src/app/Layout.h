// The Layout fits the content into the screen. The content is made for a space of 2272 by 1280
// units, which always fills the height; what is left of the width shows a little more of it at both
// sides, or is black.
#pragma once

#include "stage/Stage.h"

class Layout {
public:
    static constexpr double baseWidth = 2272, baseHeight = 1280;

    Layout(Stage& stage, bool android);

    const NodeRef picture;   // everything that the application shows
    const NodeRef container; // the current screen, in the content's units

    // The same for what shows above every screen. It is in the picture only while it is used.
    const NodeRef extraCollectedPopupContainer;

    // A symbol that is stretched over the whole screen, wherever the container ends.
    NodeRef overlay(std::string_view symbol) const;

private:
    Stage& stage;
};
