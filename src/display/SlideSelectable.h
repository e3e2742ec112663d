// The SlideSelectable is the glow along the edges of the slide that has the remote's focus. It
// swells and fades, and shines steadily as long as the player holds the slide.
#pragma once

#include "stage/Picture.h"

class SlideSelectable : public Picture {
public:
    SlideSelectable(double width, double height);

    bool isLocked = false; // the slide is held

    void advance() override;
};
