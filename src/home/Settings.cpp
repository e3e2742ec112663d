#include "home/Settings.h"

Settings::Settings(std::shared_ptr<const Timeline> timeline, const GameShell& shell)
    : Clip(std::move(timeline), shell.stage.classes)
    , buttons(shell, *this)
    , clearAlert(std::make_shared<ClearAlert>(shell, *this)) {
    clearAlert->onAccept = [this] {
        if (onClear) onClear();
    };
    const auto back = [this] {
        openToPointer(false);
        if (onBack) onBack();
    };
    buttons.add(*this, "b_back", Key::Back, back);
    buttons.add(Key::Menu, back);
    buttons.add(*this, "b_clear", Key::Select, [this] { clearAlert->open(); });
    appearing = shown.listen([this] { openToPointer(true); });
}
