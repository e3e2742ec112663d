#include "menu/Menu.h"

#include "audio/AudioController.h"
#include "home/HomeMusic.h"
#include "utils/EndingStateManager.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double furthestTap = 64; // a press that moves the strip further drags it
constexpr std::uint32_t closedOnesShown = 2;

} // namespace

Menu::Menu(const GameShell& shell)
    : shell(shell)
    , buttons(shell, *this) {
    listeners = {shown.listen([this] { appear(); }), hidden.listen([this] { vanish(); })};
}

void Menu::loadContent() {
    const auto loaded = [this](std::shared_ptr<Package> package) {
        content = std::move(package);
        if (content->root()) readContent(content->root());
        if (const auto report = onContentLoaded) report();
    };
    const auto failed = [this](const std::string&) {
        if (const auto report = onContentFailed) report();
    };
    shell.stage.load(shell.installDirectory / "assets" / "menu.pack", loaded, failed);
}

void Menu::readContent(const NodeRef& picture) {
    add(picture);
    const auto back = [this] { leaveBy("back", onBack); };
    buttons.add(*picture, "b_back", Key::Back, back);
    buttons.add(Key::Menu, back);
    buttons.add(*picture, "b_gal", Key::Up, [this] { leaveBy("menuGallery", onGallery); });
    if (shell.tvOS) buttons.add(Key::Down, [this] { leaveBy("menuGallery", onSettings); });

    strip = picture->child("levels");
    if (!strip) return;
    while (const auto level = strip->child<Clip>("level_" + std::to_string(levels.size() + 1))) {
        levels.push_back(level);
        const auto tap = [this, number = std::uint32_t(levels.size())](const PointerEvent&) {
            if (std::abs(strip->x - gripped) <= furthestTap) play(number);
        };
        listeners.push_back(level->clicked.listen(tap));
    }
    buttons.add(Key::Left, [this] { center(middle - 1); });
    buttons.add(Key::Right, [this] { center(middle + 1); });
    buttons.add(Key::Select, [this] { play(middle); });
    listeners.push_back(pressed.listen([this](const PointerEvent&) { dragStrip(); }));
}

void Menu::appear() {
    openToPointer(true);
    playHomeMusic(shell.audioController);
    if (levels.empty()) return;
    furthest = 1;
    for (std::uint32_t number = 1; number <= levels.size(); ++number)
        if (isOpen(number)) furthest = number;
    for (std::uint32_t number = 1; number <= levels.size(); ++number) {
        levels[number - 1]->gotoAndStop(isOpen(number) ? 2 : 1);
        levels[number - 1]->visible = number <= furthest + closedOnesShown;
    }
    center(centerLevel > 0 ? centerLevel : furthest);
    letGo =
        shell.stage.released.listen([this](const PointerEvent&) { shell.stage.stopDragging(); });
}

void Menu::vanish() {
    letGo = nullptr;
    centerLevel = 0;
}

bool Menu::isOpen(std::uint32_t number) const {
    if (number <= shell.numLevels) return number <= shell.stateObject.level + 1;
    return shell.endingsManager.getEnding(number - shell.numLevels - 1) > 0;
}

double Menu::stripAt(std::uint32_t number) const {
    return shell.baseWidth / 2 - levels[number - 1]->x;
}

void Menu::center(std::uint32_t number) {
    middle = std::clamp(number, 1u, furthest);
    strip->x = stripAt(middle);
}

void Menu::dragStrip() {
    gripped = strip->x;
    const double left = stripAt(furthest);
    shell.stage.drag(*strip, {left, strip->y, stripAt(1) - left, 0});
}

void Menu::play(std::uint32_t number) {
    if (isOpen(number))
        leaveBy("menuPlay", [this, number] {
            if (onPlay) onPlay(number - 1);
        });
}

void Menu::leaveBy(const char* sound, const std::function<void()>& report) {
    shell.audioController.playSFXSound(sound);
    openToPointer(false);
    if (report) report();
}
