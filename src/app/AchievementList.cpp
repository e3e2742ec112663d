/*
 * Lays a card of achievements over the darkened screen and takes it away at a tap or the back key.
 * Opening sets up the card, the overlay and the listeners together, and closing undoes all three.
 */
#include "app/AchievementList.h"

#include "audio/AudioController.h"
#include "screen/BackKey.h"
#include "screen/Dimming.h"

namespace {

constexpr double pale = 0.3;

} // namespace

void AchievementList::open(const std::set<std::string>& unlockedKeys) {
    // Opening it again while it is shown replaces the card instead of stacking a second one.
    if (card) card->leave();
    card = shell.symbol("AchievementList");
    // Children without a name stand for no achievement and keep their look.
    for (const NodeRef& picture : card->children())
        if (!picture->name.empty() && !unlockedKeys.contains(picture->name)) picture->alpha = pale;
    card->openToPointer(false); // every tap goes to the dark overlay behind it
    darken(shell, *shell.container);
    shell.container->add(card);
    listeners = {shell.darkOverlay->clicked.listen([this](const PointerEvent&) { close(); }),
                 listenToBackKey(shell.stage, [this] { close(); })};
}

void AchievementList::close() {
    listeners.clear();
    card->leave();
    brighten(shell);
    shell.audioController.playSFXSound("back");
}
