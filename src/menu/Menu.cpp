#include "menu/Menu.h"

#include "screen/HomeMusic.h"
#include "screen/PartOf.h"

#include <cmath>

namespace {

constexpr double levelClickLimitDist = 64; // a press that moves the strip further is no tap

} // namespace

Menu::Menu(const GameShell& shell)
    : MenuScreen(shell, "menu.pack") {}

bool Menu::readContent(Clip& picture) {
    const NodeRef strip = picture.child("levels");
    if (!strip) return false;
    levels = std::make_unique<MenuLevels>(shell, strip, [this](int index) { tap(index); });
    if (levels->count() == 0) return false;

    const auto levelsContainer = std::make_shared<Node>();
    levelsContainer->x = std::floor(shell.baseWidth / 2);
    picture.add(levelsContainer, picture.placeOf(*strip));
    levelsContainer->add(strip);
    setUpButtons(picture);
    shell.tvOS ? setUpRemote() : setUpTouch();
    return true;
}

void Menu::setUpButtons(const Clip& picture) {
    leftButton = partOf(picture, shell.tvOS ? "b_settings" : "b_back");
    partOf(picture, shell.tvOS ? "b_back" : "b_settings")->leave();
    galleryButton = partOf(picture, "b_gal");
    newPicture = partOf(*galleryButton, "pic_new");
    newPicture->leave();

    setUpButton(*leftButton, shell.leftEdge() + bsMargin,
                [this] { shell.tvOS ? settings() : back(); });
    setUpButton(*galleryButton, shell.rightEdge() - bsMargin, [this] { gallery(); });
}

void Menu::setUpTouch() {
    portals = std::make_unique<MenuPortals>(shell, *levels->strip);
    drag = std::make_unique<StripDrag>(
        shell, levels->strip, StripDrag::Glide{.share = 0.1, .swingLeft = 0.9, .nearness = 1});
    drag->restAt = [this](double& swing) { return MenuLevels::snap(levels->strip->x + 5 * swing); };
    drag->onMove = [this] { levels->updateLevelsView(*portals); };
    listeners.push_back(pressed.listen([this](const PointerEvent& press) {
        if (press.target != leftButton.get() && press.target != galleryButton.get()) drag->press();
    }));
}

void Menu::setUpRemote() {
    focus = std::make_unique<MenuFocus>(shell, *levels, SiriView::File{leftButton, galleryButton});
    focus->siriView->onMenuButtonPress = [this] { back(); };
}

void Menu::appear() {
    playHomeMusic(shell.audioController);
    levels->layOut();
    const int furthest = levels->furthestOpen();
    const int middle = centerLevel > 0 ? centerLevel - 1 : furthest;
    levels->strip->x = -levels->clips()[middle]->x;
    if (focus) {
        focus->refresh(middle);
        shell.siriController.view = focus->siriView;
    } else {
        drag->minPosition = -levels->clips()[furthest]->x;
        levels->updateLevelsView(*portals);
        portals->turn();
    }
    if (shell.stateObject.extra > shell.stateObject.extraViewed)
        badge = std::make_unique<LoopedClip>(newPicture, *galleryButton, shell.stage.tweens);
}

void Menu::vanish() {
    centerLevel = 0;
    badge = nullptr;
    if (drag) drag->stop();
    if (portals) portals->stop();
}

void Menu::tap(int index) {
    if (drag && drag->distance() > levelClickLimitDist) return;
    leaveBy("menuPlay", [this, index] {
        if (onPlay) onPlay(index);
    });
}
