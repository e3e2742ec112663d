/*
 * Knows the levels of the strip, which of them are open, and how they look for a given place of
 * the strip. layOut() sets the ground state from the player's progress, and updateLevelsView()
 * then works out size, colour and touch for the open levels around the middle, so it has to run
 * after it and whenever the strip moves. Indices count from 0, with the endings behind the
 * ordinary levels.
 */
#include "menu/MenuLevels.h"

#include "menu/MenuPortals.h"
#include "utils/EndingStateManager.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int snap = 693; // from one column to the next
// Together they make 1, the size in the middle of the screen.
constexpr double levelDefaultScale = 0.75, levelDefaultScaleRest = 0.25;
constexpr double endingLevelButtonScale = 0.866;
constexpr double pressedScale = 1.1;
constexpr int closedOnesShown = 2;

void colour(const Node& level, double alpha) {
    if (const NodeRef color = level.child("color")) color->alpha = alpha;
}

} // namespace

MenuLevels::MenuLevels(const GameShell& shell, NodeRef levels, std::function<void(int)> onTap)
    : strip(std::move(levels))
    , shell(shell) {
    while (const auto level = strip->child<Clip>("level_" + std::to_string(count() + 1))) {
        const auto on = [&](Signal<const PointerEvent&>& signal, std::function<void()> call) {
            listeners.push_back(
                signal.listen([call = std::move(call)](const PointerEvent&) { call(); }));
        };
        // Only remembers the level; buttonScale() makes it larger at the next update of the view.
        on(level->pressed, [this, clip = level.get()] { pressed = clip; });
        on(level->released, [this] { pressed = nullptr; });
        on(level->left, [this] { pressed = nullptr; });
        on(level->clicked, [onTap, index = count()] { onTap(index); });
        levelsVector.push_back(level);
    }
}

double MenuLevels::nearestColumn(double x) {
    return nearest(x / snap) * snap;
}

bool MenuLevels::isOpen(int index) const {
    // Endings are counted from 0 by themselves: with 10 ordinary levels, index 11 asks for ending
    // 1.
    if (isEnding(index)) return shell.endingsManager.getEnding(index - shell.numLevels) > 0;
    return index <= static_cast<int>(shell.stateObject.level);
}

// Searches from the end, so an open ending comes before the ordinary levels. Index 0 is the answer
// even when nothing else is open.
int MenuLevels::furthestOpen() const {
    int index = count() - 1;
    while (index > 0 && !isOpen(index)) --index;
    return index;
}

void MenuLevels::layOut() const {
    const int lastShown = shell.stateObject.level + closedOnesShown;
    // The endings stay out of sight until the last ordinary level is open.
    const bool endingsShown = isOpen(shell.numLevels - 1);
    for (int index = 0; index < count(); ++index) {
        Clip& level = *levelsVector[index];
        level.visible = isEnding(index) ? endingsShown : index <= lastShown;
        if (const NodeRef line = strip->child("line_" + std::to_string(index + 1)))
            line->visible = level.visible;
        level.gotoAndStop(isOpen(index) ? 2 : 1);
        level.scaleX = level.scaleY = levelDefaultScale;
        // Closed levels stay like this, since updateLevelsView() passes over them.
        level.openToPointer(false);
        colour(level, 0);
    }
}

void MenuLevels::updateLevelsView(MenuPortals& portals) const {
    const int middle = nearest(-strip->x / snap);
    portals.hide();
    if (middle < 0) return; // the strip is pulled away from its beginning
    // Two columns to each side, though nearness is 0 from one column on: a level that has just
    // left the middle gets its small size and lost colour this way.
    for (int index = std::max(0, middle - 2); index <= std::min(middle + 2, count() - 1); ++index) {
        if (!isOpen(index)) continue;
        Clip& level = *levelsVector[index];
        // For a level at 1386 and the strip at -1200 it is 1 - 186 / 693 = 0.73, which makes the
        // scale 0.75 + 0.25 * 0.73 = 0.93.
        const double nearness = std::max(0., 1 - std::abs(level.x + strip->x) / snap);
        const double scale = levelDefaultScale + levelDefaultScaleRest * nearness;
        level.scaleX = level.scaleY = scale * buttonScale(index);
        // With an ending in the middle, both can be tapped, not just the one whose index is the
        // middle.
        level.takesPointer = index == middle || (isEnding(middle) && isEnding(index));
        colour(level, nearness);
        portals.show(index, level, nearness);
    }
}

double MenuLevels::buttonScale(int index) const {
    const double scale = isEnding(index) ? endingLevelButtonScale : 1;
    // A pressed ending gets 0.866 * 1.1 = 0.95.
    return levelsVector[index].get() == pressed ? scale * pressedScale : scale;
}
