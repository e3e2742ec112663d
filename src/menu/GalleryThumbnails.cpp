/*
 * Collects the thumbnails from the wall and keeps the badges of those that are found but not yet
 * looked at. A thumbnail's index ties together its place in the vectors, its bit in the player's
 * record and the number handed to onTap. Taps and presses of a remote control both end in that one
 * callback. The map of running badges is itself the record of what is new, so emptying it also
 * makes isNew() false.
 */
#include "menu/GalleryThumbnails.h"

#include "input/FocusLook.h"
#include "screen/PartOf.h"
#include "screen/TouchButton.h"
#include "utils/BitmaskUtils.h"

namespace {

constexpr double scaleUp = 1.125; // while it is pressed or has the focus
constexpr double growing = 0.7;   // seconds
constexpr std::size_t inRow = 5;

} // namespace

GalleryThumbnails::GalleryThumbnails(const GameShell& shell, const Node& wall,
                                     std::function<void(std::size_t index)> onTap)
    : siriThumbsView(std::make_shared<SiriView>(wall))
    , shell(shell) {
    while (const auto next = wall.child<Clip>("picture_" + std::to_string(thumbnails.size() + 1))) {
        const std::size_t index = thumbnails.size();
        thumbnails.push_back(next);
        // Pushed for every thumbnail, so that both vectors share their indices.
        badges.push_back(partOf(*next, "pic_new"));
        badges.back()->leave();
        if (const NodeRef highlight = next->child("mc_selected")) highlight->visible = false;
        next->childrenTakePointer = false;
        listeners.push_back(touchButton(shell, *next, scaleUp, [onTap, index] { onTap(index); }));
    }
    // After the loop, which copies onTap into the listeners before it is moved away and fills the
    // list that the rows are made from.
    if (shell.tvOS) setUpFocus(std::move(onTap));
}

void GalleryThumbnails::setUpFocus(std::function<void(std::size_t index)> onTap) {
    SiriView::Files siriThumbsSelectables;
    for (std::size_t index = 0; index < thumbnails.size(); ++index) {
        // Every fifth thumbnail begins a row: index 7 is in file 1 at position 2, and a press
        // turns that back into 1 * 5 + 2 = 7.
        if (index % inRow == 0) siriThumbsSelectables.emplace_back();
        siriThumbsSelectables.back().push_back(thumbnails[index]);
    }
    siriThumbsView->setSelectables(std::move(siriThumbsSelectables));
    siriThumbsView->isGrid = true;
    siriThumbsView->onSelectionChanged = [this](const NodeRef& selected, const NodeRef& before) {
        if (before) showFocus(before, false, 1, growing, shell.stage.tweens);
        if (selected) showFocus(selected, true, scaleUp, growing, shell.stage.tweens);
    };
    siriThumbsView->onPress = [this, onTap = std::move(onTap)](const KeyEvent&) {
        if (const auto at = siriThumbsView->selection()) onTap(at->file * inRow + at->position);
    };
}

void GalleryThumbnails::setState() {
    const ProgressRecord& record = shell.stateObject;
    // Drops the badges of the last showing, since those looked at meanwhile get none below.
    rest();
    for (std::size_t index = 0; index < thumbnails.size(); ++index) {
        const bool revealed = BitmaskUtils::uintGetBit(record.extra, index);
        thumbnails[index]->gotoAndStop(revealed ? 2 : 1);
        // With 7 found and 5 viewed, only index 1 gets a badge.
        if (revealed && !BitmaskUtils::uintGetBit(record.extraViewed, index))
            picsNewAlerts[index] =
                std::make_unique<LoopedClip>(badges[index], *thumbnails[index], shell.stage.tweens);
    }
}
