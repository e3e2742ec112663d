/*
 * Puts the level strip on the screen and connects it with either a finger or a remote control,
 * whichever the platform has; the members for the other stay null, and the code asks them which it
 * is. The content is read once, and appear() then sets up what depends on the player's progress
 * for each showing. Choosing a level or a button leaves the screen first and reports to the
 * application through a callback.
 */
#include "menu/Menu.h"

#include "screen/HomeMusic.h"
#include "screen/PartOf.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double levelClickLimitDist = 64; // a press that moves the strip further is no tap
constexpr StripDrag::Glide glide{.inertiaFrict = 0.1, .vscrollFrict = 0.9, .nearness = 1};

} // namespace

Menu::Menu(const GameShell& shell)
    : MenuScreen(shell, "menu.pack") {}

bool Menu::readContent(Clip& picture) {
    const NodeRef strip = picture.child("levels");
    if (!strip) return false;
    levels =
        std::make_unique<MenuLevels>(shell, strip, [this](int index) { levelClickHandler(index); });
    // appear() takes a level for the middle without asking, so there must be at least one.
    if (levels->count() == 0) return false;

    const auto levelsContainer = std::make_shared<Node>();
    // With its origin in the middle of the screen, a level at 1386 is centred by simply setting
    // the strip to -1386.
    levelsContainer->x = std::floor(shell.baseWidth / 2);
    // The strip's place is asked for while it still hangs in the picture, so that the container
    // takes over its depth.
    picture.add(levelsContainer, picture.placeOf(*strip));
    levelsContainer->add(strip);
    setUpButtons(picture);
    shell.tvOS ? setUpRemote() : setUpTouch();
    return true;
}

void Menu::forgetContent() {
    // The focus refers to the levels, so it goes before them.
    focus = nullptr;
    portals = nullptr;
    drag = nullptr;
    levels = nullptr;
    newExtraTween = nullptr;
    b_back = b_settings = b_gal = pic_new = nullptr;
}

void Menu::setUpButtons(const Clip& picture) {
    b_back = partOf(picture, "b_back");
    b_settings = partOf(picture, "b_settings");
    b_gal = partOf(picture, "b_gal");
    pic_new = partOf(*b_gal, "pic_new");
    setUpButton(*b_back, shell.leftEdge() + bsMargin, [this] { back(); });
    // Takes its x from b_back, which therefore has to be set up first, even on a TV, where it then
    // leaves.
    setUpButton(*b_settings, b_back->x, [this] { settings(); });
    setUpButton(*b_gal, shell.rightEdge() - bsMargin, [this] { gallery(); });
    (shell.tvOS ? b_back : b_settings)->leave();
    pic_new->leave();
}

void Menu::setUpTouch() {
    portals = std::make_unique<MenuPortals>(shell, *levels->strip);
    drag = std::make_unique<StripDrag>(shell, levels->strip, glide);
    drag->restAt = [this](double& swing) {
        // Looks five frames ahead: from -900 with a swing of -40 it is -1100, which is nearest to
        // the column at -1386.
        return MenuLevels::nearestColumn(levels->strip->x + 5 * swing);
    };
    drag->onMove = [this] { levels->updateLevelsView(*portals); };
}

void Menu::setUpRemote() {
    focus = std::make_unique<MenuFocus>(shell, *levels, SiriView::File{b_settings, b_gal});
    focus->siriView->onMenuButtonPress = [this](const KeyEvent&) { back(); };
}

void Menu::appear() {
    playHomeMusic(shell.audioController);
    // Makes all levels small and shut to the pointer; what follows brings out the ones near the
    // middle.
    levels->layOut();
    const int furthest = levels->furthestOpen();
    // With level 7 the furthest index, a centerLevel of 3 gives index 2 and one of 12 gives 7. The
    // test for 0 comes first, as the unsigned number would wrap around.
    const int middle = centerLevel > 0 ? std::min<int>(centerLevel - 1, furthest) : furthest;
    levels->strip->x = -levels->clips()[middle]->x;
    if (focus) {
        focus->refresh(middle);
        shell.giveRemoteTo(focus->siriView);
    } else {
        presses = pressed.listen([this](const PointerEvent& press) { downHandler(press); });
        // Set at each showing, since more levels may have opened since the last.
        drag->minPosition = -levels->clips()[furthest]->x;
        levels->updateLevelsView(*portals);
        portals->tweenPortalsAnimation();
    }
    // Only found pictures get counted as viewed, so the numbers differ just when one is still new,
    // as with 7 found and 5 viewed.
    if (shell.stateObject.extra > shell.stateObject.extraViewed)
        newExtraTween = std::make_unique<LoopedClip>(pic_new, *b_gal, shell.stage.tweens);
}

void Menu::quit() {
    presses = nullptr;
    if (drag) drag->stop();
}

void Menu::vanish() {
    // A wish for the middle serves one showing; the next goes to the furthest level again.
    centerLevel = 0;
    newExtraTween = nullptr;
    if (portals) portals->stop();
}

void Menu::downHandler(const PointerEvent& press) {
    if (press.target != b_back.get() && press.target != b_gal.get()) drag->downHandler();
}

void Menu::levelClickHandler(int index) {
    // A click can also end a pull that began on a level. With a remote control there is no drag,
    // and the click counts as it is.
    if (drag && drag->distance() > levelClickLimitDist) return;
    leaveBy("menuPlay", [this, index] {
        if (onPlay) onPlay(index);
    });
}
