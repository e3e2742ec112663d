#include "player/LevelBoard.h"

#include <cmath>

LevelBoard::LevelBoard(const GameShell& shell)
    : containerLevel(std::make_shared<Node>())
    , buttons(std::make_shared<LevelButtons>(shell))
    , arrows(std::make_shared<SelectionArrows>(shell))
    , effects(shell.stage, containerLevel, shell.symbol("AnmRewindEffect"),
              &shell.audioController) {
    add(containerLevel);
    add(buttons);
    add(arrows);

    // A finger that has come down on a slide passes beneath the buttons.
    const auto letButtonsTakeIt = [this](bool take) {
        return [this, take](const PointerEvent&) { buttons->openToPointer(take); };
    };
    listeners = {containerLevel->pressed.listen(letButtonsTakeIt(false)),
                 containerLevel->left.listen(letButtonsTakeIt(true)),
                 shell.stage.released.listen(letButtonsTakeIt(true))};

    // The worn tape shows everywhere but at the upper and the lower edge. Where the pixels are
    // small, its bands can be coarser.
    const double width = shell.stage.width, height = shell.stage.height;
    const double scale = shell.container->scaleY;
    effects.initPlayheadRewindEffect(
        shell.picture, shell.deviceDPI >= 180 ? 0.25 : 0.5,
        {0, std::round(40 * scale), width, height - std::round(80 * scale)},
        std::round(height / 12), std::round(height / 2));
}
