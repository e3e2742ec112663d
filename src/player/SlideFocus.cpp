/*
 * Puts a selectable on each slide's sprite and lets a remote view move the selection among them. A
 * press locks or unlocks the selected one; while it is locked, swipes change its slide's place or
 * option. Whether a slide is held isn't stored here but read from that lock. The signals moved and
 * gripped fire after the selectables have changed, so listeners can ask held().
 */
#include "player/SlideFocus.h"

#include "display/InnerGlow.h"

#include <algorithm>

namespace {

SlideDraggableSprite& spriteOf(const SlideSelectable& selectable) {
    return static_cast<SlideDraggableSprite&>(*selectable.parent());
}

} // namespace

SlideFocus::SlideFocus(const LevelScene& scene, const SiriView& keys, const GameShell& shell)
    : siriSelectView(std::make_shared<SiriView>(keys)) {
    if (scene.sprites().empty()) return;
    const auto glow =
        createSlideSelectableSelectedGlow(scene.sprites().front()->slideWidth(), shell.baseHeight);
    for (const auto& sprite : scene.sprites()) {
        const auto selectable = std::make_shared<SlideSelectable>();
        selectable->name = "selectable_" + std::to_string(sprite->slide()->index);
        selectable->setSelectedBitmapData(glow);
        sprite->add(selectable);
        slidesSelectables.push_back(selectable);
    }
    siriSelectView->onSelectionChanged =
        std::bind_front(&SlideFocus::siriSelectSelectionChanged, this);
    siriSelectView->onPress = [this](const KeyEvent&) { siriSelectClickHandler(); };
    siriSelectView->onSwipe = [this](Swipe swipe) {
        if (held()) siriSelectSelectedLockedSwipeHandler(swipe);
    };
    followSlots();
    // followSlots has sorted the list, so front() is the selectable with the lowest position.
    siriSelectView->setSelected(slidesSelectables.front());
}

SlideFocus::~SlideFocus() {
    for (const auto& selectable : slidesSelectables) selectable->leave();
}

SlideSelectable* SlideFocus::focused() const {
    return static_cast<SlideSelectable*>(siriSelectView->selected().get());
}

const Slide* SlideFocus::held() const {
    return focused() && focused()->isLocked() ? spriteOf(*focused()).slide().get() : nullptr;
}

void SlideFocus::setArranging(bool arranging) {
    for (const auto& selectable : slidesSelectables) selectable->visible = arranging;
    followSlots();
}

// Has to run after each change of place, as the view gets its row in the order of positions.
// Slides 0, 1 and 2 at positions 1, 0 and 2 give the row 1, 0, 2.
void SlideFocus::followSlots() {
    for (const auto& selectable : slidesSelectables)
        selectable->position = spriteOf(*selectable).slide()->position;
    std::ranges::sort(slidesSelectables, {}, &SlideSelectable::position);
    siriSelectView->setSelectables({{slidesSelectables.begin(), slidesSelectables.end()}});
}

void SlideFocus::siriSelectSelectionChanged(const NodeRef& mcSelected,
                                            const NodeRef& mcUnselected) {
    if (mcSelected) static_cast<SlideSelectable&>(*mcSelected).setSelected(true);
    if (mcUnselected) static_cast<SlideSelectable&>(*mcUnselected).setSelected(false);
    moved();
}

void SlideFocus::siriSelectClickHandler() {
    held() ? focused()->unlock() : focused()->lock();
    // The lock has just changed, so held() gives the new state: a slide after a lock, null after
    // an unlock.
    siriSelectView->lockSelection(held());
    gripped();
}

void SlideFocus::siriSelectSelectedLockedSwipeHandler(Swipe swipe) {
    SlideDraggableSprite& sprite = spriteOf(*focused());
    // Sideways wins: the option turns only when offsetX is 0. The sign is reversed, so an offsetY
    // of -1 is passed on as an increment of 1.
    if (swipe.offsetX == 0) return sprite.changeOptionWithIncrement(-swipe.offsetY);
    sprite.changePositionWithIncrement(swipe.offsetX);
    followSlots();
}
