#include "menu/Menu.h"

#include "audio/AudioController.h"
#include "home/BackKey.h"
#include "home/HomeMusic.h"
#include "player/PartOf.h"

#include <cmath>

namespace {

constexpr double bsMargin = 187;           // from the buttons to the sides of the screen
constexpr double levelClickLimitDist = 64; // a press that moves the strip further is no tap

} // namespace

Menu::Menu(const GameShell& shell)
    : shell(shell) {}

void Menu::loadContent() {
    const auto tell = [](const std::function<void()> report) {
        if (report) report();
    };
    const auto loaded = [this, tell](std::shared_ptr<Package> package) {
        content = std::move(package);
        tell(readContent() ? onContentLoaded : onContentFailed);
    };
    const auto failed = [this, tell](const std::string&) { tell(onContentFailed); };
    shell.stage.load(shell.installDirectory / "assets" / "menu.pack", loaded, failed);
}

bool Menu::readContent() {
    const auto picture = content->root();
    const NodeRef strip = picture ? picture->child("levels") : nullptr;
    if (!strip) return false;
    levels = std::make_unique<MenuLevels>(shell, strip, [this](int index) { tap(index); });
    if (levels->count() == 0) return false;

    const auto levelsContainer = std::make_shared<Node>();
    levelsContainer->x = std::floor(shell.baseWidth / 2);
    picture->add(levelsContainer, picture->placeOf(*strip));
    levelsContainer->add(strip);
    setUpButtons(*picture);
    shell.tvOS ? setUpRemote() : setUpTouch();
    add(picture);

    listeners.push_back(shown.listen([this] { appear(); }));
    listeners.push_back(hidden.listen([this] { vanish(); }));
    return true;
}

void Menu::setUpButtons(const Clip& picture) {
    leftButton = partOf(picture, shell.tvOS ? "b_settings" : "b_back");
    partOf(picture, shell.tvOS ? "b_back" : "b_settings")->leave();
    galleryButton = partOf(picture, "b_gal");
    newPicture = partOf(*galleryButton, "pic_new");
    newPicture->leave();

    const double beside = shell.container->x / shell.container->scaleX;
    setUp(*leftButton, bsMargin - beside, shell.tvOS ? &Menu::settings : &Menu::back);
    setUp(*galleryButton, shell.baseWidth + beside - bsMargin, &Menu::gallery);
}

void Menu::setUp(Clip& button, double x, void (Menu::*press)()) {
    button.x = x;
    button.childrenTakePointer = false;
    if (shell.initScaleUpButton) shell.initScaleUpButton(button, 1.1);
    listeners.push_back(
        button.clicked.listen([this, press](const PointerEvent&) { (this->*press)(); }));
}

void Menu::setUpTouch() {
    portals = std::make_unique<MenuPortals>(shell.stage, *levels->strip);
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
    openToPointer(true);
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
        backKey = listenToBackKey(shell.stage, [this] {
            if (childrenTakePointer) back(); // else the player is on his way already
        });
    }
    if (shell.stateObject.extra > shell.stateObject.extraViewed)
        badge = std::make_unique<LoopedClip>(newPicture, *galleryButton, shell.stage.tweens);
}

void Menu::vanish() {
    centerLevel = 0;
    badge = nullptr;
    backKey = nullptr;
    if (drag) drag->stop();
    if (portals) portals->stop();
}

void Menu::tap(int index) {
    if (drag && drag->distance() > levelClickLimitDist) return;
    leaveBy("menuPlay", [this, index] {
        if (onPlay) onPlay(index);
    });
}

// What the player does next is for the next screen.
void Menu::leaveBy(const char* sound, const std::function<void()>& report) {
    shell.audioController.playSFXSound(sound);
    openToPointer(false);
    shell.siriController.view = {};
    if (report) report();
}
