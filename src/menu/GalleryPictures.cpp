#include "menu/GalleryPictures.h"

#include "menu/MenuScreen.h"
#include "screen/Dimming.h"
#include "screen/PartOf.h"
#include "screen/TouchButton.h"
#include "utils/BitmaskUtils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr double signsFading = 0.2; // seconds
constexpr double siriGliding = 0.8;
constexpr double flick = 100; // units in the last frame before the finger lets go
constexpr double flickImpulse = 5;
constexpr double turningDrag = 100; // pixels that turn the page without a flick

} // namespace

GalleryPictures::GalleryPictures(const GameShell& shell, Node& screen, const Node& content)
    : shell(shell)
    , screen(screen)
    , strip(partOf(content, "pictures"))
    , closeButton(partOf(content, "b_x"))
    , leftArrow(partOf(content, "dir_l"))
    , rightArrow(partOf(content, "dir_r"))
    , pageIndicator(partOf(content, "pg"))
    , drag(shell, strip, {.share = 0.125, .swingLeft = 0.25, .nearness = 3}) {
    while (const auto next = strip->child<Clip>("picture_" + std::to_string(pictures.size() + 1)))
        pictures.push_back(next);
    const double width = pictures.empty() ? 0 : std::ceil(pictures.front()->width() / 10) * 10;
    pageWidth = std::floor(std::floor(shell.rightEdge() + width) / 2);
    for (std::size_t index = 0; index < pictures.size(); ++index)
        pictures[index]->x = index * pageWidth;

    closeButton->x = leftArrow->x = shell.leftEdge() + MenuScreen::bsMargin;
    rightArrow->x = shell.rightEdge() - MenuScreen::bsMargin;
    for (const auto& part : {strip, closeButton, leftArrow, rightArrow, pageIndicator})
        part->leave();
    for (const auto& sign : {leftArrow, rightArrow, pageIndicator}) sign->openToPointer(false);
    shell.tvOS ? setUpRemote() : setUpTouch();
}

void GalleryPictures::setUpTouch() {
    drag.minPosition = placeOf(pictures.size() - 1);
    drag.maxPosition = placeOf(0);
    drag.restAt = [this](double& swing) { return restAt(swing); };
    drag.onMove = [this] { hideWhatIsFar(); };
    drag.onRest = [this] {
        turnTo(page);
        fade(pageIndicator, true, signsFading);
        updateDirArrows(signsFading, signsFading);
        onViewed(page);
    };
    closeButton->childrenTakePointer = false;
    listeners = {touchButton(shell, *closeButton, 1.1, [this] { onBack(); }),
                 screen.pressed.listen([this](const PointerEvent& event) {
                     if (isOpen() && event.target != closeButton.get()) press();
                 })};
}

void GalleryPictures::setUpRemote() {
    siriPicsView->setSelectables({{pictures.begin(), pictures.end()}});
    siriPicsView->invertedNavigation = true;
    siriPicsView->onSelectionChanged = [this](const NodeRef&, const NodeRef&) {
        siriPictureSelectionChanged();
    };
    siriPicsView->onMenuButtonPress = [this] { onBack(); };
}

double GalleryPictures::placeOf(std::size_t index) const {
    return shell.baseWidth / 2 - index * pageWidth;
}

// So that the first look at a picture doesn't have to wait for all the others to be drawn.
void GalleryPictures::hideWhatIsFar() const {
    const double far = pageWidth - shell.leftEdge() / 2;
    for (const auto& picture : pictures)
        picture->visible = std::abs(strip->x + picture->x - placeOf(0)) < far;
}

void GalleryPictures::setState() const {
    for (std::size_t index = 0; index < pictures.size(); ++index)
        pictures[index]->gotoAndStop(BitmaskUtils::uintGetBit(shell.stateObject.extra, index) ? 2
                                                                                              : 1);
}

void GalleryPictures::putPicture(std::size_t index) {
    if (index >= pictures.size()) return; // it only has a thumbnail
    darken(shell, screen);
    for (const auto& part : {strip, leftArrow, rightArrow, pageIndicator}) screen.add(part);
    if (!shell.tvOS) screen.add(closeButton);
    strip->x = placeOf(index);
    hideWhatIsFar();
    turnTo(index);
    fade(pageIndicator, true, 0);
    updateDirArrows(0, 0);
    onViewed(page);
    if (shell.tvOS) siriPicsView->setSelected(pictures[index]);
}

void GalleryPictures::quitPictures() {
    drag.stop();
    firstMove = nullptr;
    for (const auto& part : {strip, closeButton, leftArrow, rightArrow, pageIndicator})
        part->leave();
    brighten(shell);
}

void GalleryPictures::turnTo(std::size_t index) {
    page = index;
    pageIndicator->gotoAndStop(static_cast<int>(index) + 1);
}

void GalleryPictures::press() {
    dragX = shell.stage.pointerAt().x;
    picturesDragX = strip->x;
    drag.press();
    firstMove = screen.moved.listen([this](const PointerEvent&) {
        firstMove = nullptr;
        for (const auto& sign : {leftArrow, rightArrow, pageIndicator})
            fade(sign, false, signsFading);
    });
}

// From a picture that stood still, the finger gets no further than to the next one.
double GalleryPictures::restAt(double& swing) {
    firstMove = nullptr;
    const double before = (placeOf(0) - picturesDragX) / pageWidth; // in pages, as is what follows
    double wanted;
    if (std::abs(swing) < flick) {
        const double way = shell.stage.pointerAt().x - dragX;
        swing = way > 0 ? 1 : -1;
        wanted = nearest(before) - (std::abs(way) > turningDrag ? swing : 0);
    } else {
        swing *= flickImpulse;
        const double now = (placeOf(0) - strip->x - swing) / pageWidth;
        wanted = nearest(std::clamp(now, before - 1, before + 1));
    }
    page = std::clamp<int>(wanted, 0, pictures.size() - 1);
    return placeOf(page);
}

void GalleryPictures::siriPictureSelectionChanged() {
    turnTo(siriPicsView->selection()->position);
    updateDirArrows(0.25, 0.125);
    shell.stage.tweens.move(property(strip, &Node::x), placeOf(page), siriGliding,
                            {.ease = exponentialOut,
                             .onUpdate = [this] { hideWhatIsFar(); },
                             .onComplete = [this] { onViewed(page); }});
}

void GalleryPictures::fade(const NodeRef& sign, bool shown, double seconds) const {
    shell.stage.tweens.move(property(sign, &Node::alpha), shown, seconds, {.ease = linear});
}

// There is none where there is no further picture.
void GalleryPictures::updateDirArrows(double appearing, double vanishing) const {
    const auto update = [&](const NodeRef& arrow, bool shown) {
        fade(arrow, shown, shown ? appearing : vanishing);
    };
    update(leftArrow, page > 0);
    update(rightArrow, page + 1 < pictures.size());
}
