// A SlideDraggableSprite shows a slide while the player arranges the level. Dragged up or down, it
// turns the slide's options like a wheel; dragged sideways, it swaps the slide with its neighbours.
#pragma once

#include "display/SlotRecord.h"
#include "stage/Node.h"

#include <functional>
#include <optional>

class SlideDraggableSprite : public Node {
public:
    // `scrollSnap` is the height of an option. The sprite takes no presses until it is enabled.
    SlideDraggableSprite(std::shared_ptr<Slide> slide, double scrollSnap);

    std::function<void()> onChange; // the player has chosen an option
    // Two slides have swapped: every slide but `except` is to go to its slot, at once when `now`.
    std::function<void(bool now, const SlideDraggableSprite* except)> onPositionChange;
    std::function<void()> onPositionChangeEnd; // the slide has been let go of, or has arrived

    // Screen pixels for each unit of the sprite's own.
    double scaledY = 1;

    // The strip of the slide's options, one below the other; its y tells which one shows.
    const NodeRef container;

    // A slide's options, of which there must be one at least, take the place of those in the strip.
    const std::shared_ptr<Slide>& slide() const { return shownSlide; }
    void setSlide(std::shared_ptr<Slide> slide);
    double slideWidth() const { return width; }

    void resetContent(); // empties the strip
    void reset();        // and also ends whatever moves it

    // The slots of the level's movable slides. A fixed slide has none among them.
    void setXPositions(SlotRecords posX) { positionsX = std::move(posX); }

    // The x of the slide's own slot; 0 when it has none, and then it can't be set.
    int posX() const;
    void setPosX(int x);

    void setEnabled(bool enabled);

    // Shows the selected option at once.
    void updateSelection();

    // The remote's steps: to the next option, and to the next slot.
    void changeOptionWithIncrement(int inc);
    void changePositionWithIncrement(int inc);

    void advance() override;

    // Its column. A picture that reaches out of it doesn't take the presses of a neighbour.
    Rect ownBounds() const override { return {0, 0, width, scrollSnap}; }

private:
    // From a press to the release. Once one of the two ways is clearly meant, the other is barred.
    struct Gesture {
        Stage* stage;
        double dragY;  // the pointer's, in pixels
        double stageY; // at the last step
        double dragX;  // the sprite's
        double containerDragY;
        bool turns, slides;
        double vscroll = 0; // the strip's, in units for each frame
        bool moved = false;
        Listener release;
    };

    // The strip's way to the option that it is to rest on.
    struct Settling {
        double inertiaY;
        double vscroll = 0;
    };

    bool v_enabled() const { return container->children().size() > 1; }
    bool h_enabled() const { return posXObj(); }

    double virtualHeight() const { return scrollSnap * container->children().size(); }
    Node& containerFirstChild() const { return *container->children().front(); }

    void press();
    void move();
    void release();
    void letGo();

    void dragStep();
    void turnOptions();
    void slideSideways();
    void settle();

    void chooseOption(const Gesture& gesture);
    void select(int option);
    void closeRing(double& companion);

    SlotRecord* posXObj() const;
    SlotRecord& nearestPosX(double x) const;
    bool beyondNeighbour() const;
    void swapWith(SlotRecord& other);
    void glideToSlot();

    std::shared_ptr<Slide> shownSlide;
    const double scrollSnap;
    double width = 0;
    SlotRecords positionsX;
    std::optional<Gesture> gesture;
    std::optional<Settling> settling;
    std::vector<Listener> listeners;
};
