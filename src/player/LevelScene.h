// The LevelScene is the picture of a level as the player arranges it: the slides in their slots,
// each showing one of its options, and the initial state that the play begins with.
#pragma once

#include "core/Play.h"
#include "display/SlideDraggableSprite.h"
#include "screen/GameShell.h"

class LevelScene {
public:
    using SpriteRef = std::shared_ptr<SlideDraggableSprite>;

    // Reads the scene that a level's package shows and puts sprites in the places of its slides.
    LevelScene(std::shared_ptr<Clip> levelContent, const GameShell& shell);
    ~LevelScene();

    const std::shared_ptr<Clip> levelContent;

    // One frame for each state that a play can begin with.
    const std::shared_ptr<Clip> levelInitialStateClip;

    // From slide 1 up, wherever the slides stand.
    const std::vector<SpriteRef>& sprites() const { return slidesDraggable; }
    Slide& slide(std::size_t index) const { return *slidesDraggable.at(index)->slide(); }

    // Every slide back in its own slot, on its first option, each option in its first state.
    void reset();

    // Which option each slide shows, and in which slot it stands. Arranging the slides anew also
    // puts the states of their options back.
    struct Place {
        std::int32_t option;
        std::uint32_t slot;
    };
    using Arrangement = std::vector<Place>;
    Arrangement arrangement() const;
    void arrange(const Arrangement& arrangement);

    // The present arrangement as a play that begins with the given state.
    Play play(std::uint32_t initialState) const;

    // Slides and options are counted from 1; what lies beyond is held within.
    void setSlideOptionState(std::uint32_t slide, std::uint32_t option, std::uint32_t state);

    // Whether the player may move the slides, and sees what belongs to them. While a clip plays,
    // only the plain picture is left.
    void setArranging(bool arranging);
    void showExtra(bool visible);

    // Brings every slide but the one that is being dragged to its slot.
    void updateSlidesPositions(bool now = false,
                               const SlideDraggableSprite* slideDrgException = nullptr);

private:
    std::vector<std::shared_ptr<Slide>> readSlides() const;
    void clearSlides();
    void enableDragSlides(bool enable = true);
    void putSprite(const std::shared_ptr<Slide>& slide, const SlotRecords& slots);

    const GameShell& shell;
    std::vector<int> levelSlidesXPos; // from the left
    std::vector<SpriteRef> slidesDraggable;
};
