/*
 * Marks a scene's slots anew: arrows at the top and bottom edge where a slide has two or more
 * options, then arrows at the sides of slides that can move. Each goes through put, which names it
 * after its slot, places it and adds it as a child. Clearing first lets a scene be marked again
 * without doubles.
 */
#include "player/SelectionArrows.h"

#include <algorithm>
#include <cmath>

SelectionArrows::SelectionArrows(const GameShell& shell)
    : shell(shell) {
    openToPointer(false);
}

void SelectionArrows::addSelectionArrows(const LevelScene& scene) {
    removeAll();
    const auto& sprites = scene.sprites();
    const auto movable = std::count_if(sprites.begin(), sprites.end(), [](const auto& sprite) {
        return !sprite->slide()->fixedPosition;
    });
    const double bottom = shell.baseHeight, middle = bottom / 2;

    for (std::size_t slot = 0; slot < sprites.size(); ++slot) {
        if (scene.slide(slot).options.size() < 2) continue;
        const double x = sprites[slot]->x + std::lround(sprites[slot]->slideWidth() / 2);
        put("ArrowV", "b_up_", slot, {x, 0}, 0);
        put("ArrowV", "b_down_", slot, {x, bottom}, 180);
    }
    for (std::size_t slot = 0; slot < sprites.size(); ++slot) {
        if (scene.slide(slot).fixedPosition) continue;
        const double left = sprites[slot]->x;
        const double right = left + std::lround(sprites[slot]->slideWidth());
        if (slot > 0) put("ArrowH", "b_left_", slot, {left, middle}, 0);
        // Counts on the fixed slides coming last: with three sprites and the last one fixed,
        // movable is 2, so slot 0 gets this arrow and slot 1 doesn't, as 2 < 2 fails.
        if (slot + 1 < std::size_t(movable)) put("ArrowH", "b_right_", slot, {right, middle}, 180);
    }
}

void SelectionArrows::put(const char* symbol, const char* name, std::size_t slot, Point at,
                          double rotation) {
    const auto arrow = shell.symbol(symbol);
    arrow->name = name + std::to_string(slot);
    arrow->x = at.x;
    arrow->y = at.y;
    arrow->rotation = rotation;
    add(arrow);
}
