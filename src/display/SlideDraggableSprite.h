// A SlideDraggableSprite shows a slide while the player arranges the level. Dragged up or down, it
// turns the slide's options like a wheel; dragged sideways, it swaps the slide with its neighbours.
#pragma once

#include "display/SlotRecord.h"
#include "stage/Node.h"

#include <functional>
#include <optional>

class SlideDraggableSprite : public Node {
public:
    // Takes the slide's options, of which there must be one at least; `scrollSnap` is the height of
    // each. The sprite takes no presses until it is enabled.
    SlideDraggableSprite(std::shared_ptr<Slide> slide, double scrollSnap);

    std::function<void()> onChange; // the player has chosen an option
    // Two slides have swapped: every slide but `except` is to go to its slot, at once when `now`.
    std::function<void(bool now, const SlideDraggableSprite* except)> onPositionChange;
    std::function<void()> onPositionChangeEnd; // the slide has been let go of, or has arrived

    // Screen pixels for each unit of the sprite's own.
    double scaledY = 1;

    // The strip of the slide's options, one below the other; its y tells which one shows.
    const NodeRef container;

    const std::shared_ptr<Slide>& slide() const { return shownSlide; }
    double slideWidth() const { return width; }

    // The slots of the level's movable slides. A fixed slide has none among them.
    void setXPositions(SlotRecords slots) { this->slots = std::move(slots); }

    // The x of the slide's own slot; 0 when it has none, and then it can't be set.
    int posX() const;
    void setPosX(int x);

    void setEnabled(bool enabled);

    // Shows the selected option at once.
    void updateSelection();

    // The remote's steps: to the next option, and to the next slot.
    void changeOptionWithIncrement(int increment);
    void changePositionWithIncrement(int increment);

    void advance() override;

private:
    // From a press to the release. Once one of the two ways is clearly meant, the other is barred.
    struct Gesture {
        Stage* stage;
        double pressedAtY; // the pointer's, in pixels
        double pointerY;   // at the last step
        double pressedAtX; // the sprite's
        double pressedStripY;
        bool turns, slides;
        double speed = 0; // the strip's, in units for each frame
        bool moved = false;
        Listener release;
    };

    // The strip's way to the option that it is to rest on.
    struct Settling {
        double target;
        double speed = 0;
    };

    bool canTurn() const { return container->children().size() > 1; }
    bool canSlide() const { return slot(); }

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
    void placeFirstOption(double y);

    SlotRecord* slot() const;
    SlotRecord& slotNear(double x) const;
    bool beyondNeighbour() const;
    void swapWith(SlotRecord& other);
    void glideToSlot();

    const std::shared_ptr<Slide> shownSlide;
    const double scrollSnap;
    double width = 0;
    SlotRecords slots;
    std::optional<Gesture> gesture;
    std::optional<Settling> settling;
    std::vector<Listener> listeners;
};
