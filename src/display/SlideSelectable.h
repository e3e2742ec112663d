// A SlideSelectable marks a slide for the remote control, by a glow along its edges. The glow
// swells and fades while the slide has the focus, and shines steadily as long as the player holds
// it.
#pragma once

#include "stage/Image.h"
#include "stage/Node.h"

class SlideSelectable : public Node {
public:
    SlideSelectable();

    std::uint32_t position = 0; // the slot of its slide

    void setSelectedBitmapData(std::shared_ptr<const Image> bmpd); // the glow

    bool isSelected() const { return selected; }
    void setSelected(bool selected);

    // Only what has the focus can be held, and losing the focus lets go of it.
    bool isLocked() const { return locked; }
    void lock();
    void unlock();

    // All glows swell in step with the clock. One that is stopped stays as bright as it is.
    void startSelectedTween() { swelling = true; }
    void stopSelectedTween() { swelling = false; }

    void advance() override;

private:
    const NodeRef bitmap = std::make_shared<Node>();
    bool selected = false, locked = false, swelling = false;
};
