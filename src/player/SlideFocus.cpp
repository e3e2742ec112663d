#include "player/SlideFocus.h"

#include "display/SlideSelectable.h"

#include <algorithm>

SlideFocus::SlideFocus(const LevelScene& scene, const SiriView& keys, const GameShell& shell)
    : siriView(std::make_shared<SiriView>(keys))
    , row(scene.sprites()) {
    if (row.empty()) return;
    glow = std::make_shared<SlideSelectable>(row.front()->slideWidth(), shell.baseHeight);
    siriView->onSelectionChanged = [this](const NodeRef& slide, const NodeRef&) {
        slide->add(glow);
        moved();
    };
    siriView->onPress = [this](const KeyEvent&) { grip(); };
    siriView->onSwipe = [this](Swipe swipe) {
        if (held()) moveHeld(swipe);
    };
    followSlots();
    siriView->setSelected(row.front());
}

SlideFocus::~SlideFocus() {
    if (glow) glow->leave();
}

const Slide* SlideFocus::held() const {
    return siriView->selectionLocked() ? focused().slide().get() : nullptr;
}

void SlideFocus::setArranging(bool arranging) {
    if (!glow) return;
    glow->visible = arranging;
    followSlots();
}

void SlideFocus::followSlots() {
    std::ranges::sort(row, {}, [](const auto& sprite) { return sprite->slide()->position; });
    siriView->setSelectables({{row.begin(), row.end()}});
}

void SlideFocus::grip() {
    siriView->lockSelection(!siriView->selectionLocked());
    glow->isLocked = siriView->selectionLocked();
    gripped();
}

void SlideFocus::moveHeld(Swipe swipe) {
    if (swipe.offsetX != 0) {
        focused().changePositionWithIncrement(swipe.offsetX);
        followSlots();
    } else {
        focused().changeOptionWithIncrement(-swipe.offsetY);
    }
}
