/*
 * Shows one picture of a long strip and moves the strip to turn the page. A finger goes through
 * the drag, which asks restAt() for the page to stop at and turns to it once the strip rests; a
 * remote control changes the selection, which turns the page at once and lets the strip glide
 * after it. Both ways end in onViewed, which must be set before a picture is put up. Whether the
 * screen holds the strip is what tells open from closed.
 */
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
constexpr double vscrollMin = 100; // a flick: units in the last frame before the release
// How many times the last frame's movement a flick carries on.
constexpr double vscrollImpulse = 5;
constexpr double vscrollAutoDragMargin = 100; // pixels that turn the page without a flick

} // namespace

GalleryPictures::GalleryPictures(const GameShell& shell, Node& screen, const Node& content)
    : siriPicsView(std::make_shared<SiriView>(screen))
    , shell(shell)
    , screen(screen)
    , strip(partOf(content, "pictures"))
    , b_x(partOf(content, "b_x"))
    , dir_l(partOf(content, "dir_l"))
    , dir_r(partOf(content, "dir_r"))
    , pg(partOf(content, "pg"))
    , drag(shell, strip, {.inertiaFrict = 0.125, .vscrollFrict = 0.25, .nearness = 3}) {
    // The names count from 1, and the first gap in them ends the search.
    while (const auto next = strip->child<Clip>("picture_" + std::to_string(pictures.size() + 1)))
        pictures.push_back(next);
    // The width goes up to the next ten, and the first picture's serves for the whole strip. With
    // 643 it is 650, and a right edge at 1250 then sets the pages (1250 + 650) / 2 = 950 apart.
    const double picWidth = pictures.empty() ? 0 : std::ceil(pictures.front()->width() / 10) * 10;
    picsPageWidth = std::floor(std::floor(shell.rightEdge() + picWidth) / 2);
    for (std::size_t index = 0; index < pictures.size(); ++index)
        pictures[index]->x = index * picsPageWidth;

    b_x->x = dir_l->x = shell.leftEdge() + MenuScreen::bsMargin;
    dir_r->x = shell.rightEdge() - MenuScreen::bsMargin;
    // Off the screen until putPicture() adds them; the members keep them alive meanwhile. The
    // strip has to leave, or isOpen() would be true from the start.
    for (const auto& part : {strip, b_x, dir_l, dir_r, pg}) part->leave();
    for (const auto& sign : {dir_l, dir_r, pg}) sign->openToPointer(false);
    shell.tvOS ? setUpRemote() : setUpTouch();
}

GalleryPictures::~GalleryPictures() {
    // The glide's callbacks hold this object, so it must not outlive it.
    if (siriGlide) siriGlide->kill();
}

void GalleryPictures::setUpTouch() {
    // The strip goes left as the pages go up, so the last picture gives the lower bound.
    drag.minPosition = placeOf(pictures.size() - 1);
    drag.maxPosition = placeOf(0);
    drag.restAt = [this](double& swing) { return restAt(swing); };
    drag.onMove = [this] { hideWhatIsFar(); };
    // The page changes only here, when the strip has arrived; until then newPage holds the goal.
    drag.onRest = [this] {
        turnTo(newPage);
        showPictureButtons();
        onViewed(page);
    };
    // A press then has b_x itself as its target, on which the comparison below relies.
    b_x->childrenTakePointer = false;
    listeners = {touchButton(shell, *b_x, 1.1, [this] { onBack(); }),
                 screen.pressed.listen([this](const PointerEvent& event) {
                     // The screen also hears presses on the wall while no picture is open.
                     if (isOpen() && event.target != b_x.get()) downHandler();
                 })};
}

void GalleryPictures::setUpRemote() {
    // All pictures form a single file, so the position in it is the page.
    siriPicsView->setSelectables({{pictures.begin(), pictures.end()}});
    siriPicsView->invertedNavigation = true;
    siriPicsView->onSelectionChanged = [this](const NodeRef&, const NodeRef&) {
        siriPictureSelectionChanged();
    };
    siriPicsView->onMenuButtonPress = [this](const KeyEvent&) { onBack(); };
}

// Puts the picture in the middle of the screen. With a base width of 1000 and pages 900 apart,
// picture 0 needs the strip at 500 and picture 2 at -1300.
double GalleryPictures::placeOf(std::size_t index) const {
    return shell.baseWidth / 2 - index * picsPageWidth;
}

// So that the first look at a picture doesn't have to wait for all the others to be drawn.
void GalleryPictures::hideWhatIsFar() const {
    // The sum below is a picture's distance from the middle, so at rest its neighbours are one
    // page width away. With pages of 900 and a left edge at 40 the limit is 880 and hides them;
    // with an edge at -40 it is 920 and they stay.
    const double far = picsPageWidth - shell.leftEdge() / 2;
    for (const auto& picture : pictures)
        picture->visible = std::abs(strip->x + picture->x - placeOf(0)) < far;
}

void GalleryPictures::setState() const {
    for (std::size_t index = 0; index < pictures.size(); ++index) {
        const bool revealed = BitmaskUtils::uintGetBit(shell.stateObject.extra, index);
        pictures[index]->gotoAndStop(revealed ? 2 : 1);
    }
}

void GalleryPictures::putPicture(std::size_t index) {
    if (index >= pictures.size()) return; // it only has a thumbnail
    darken(shell, screen);
    for (const auto& part : {strip, dir_l, dir_r, pg}) screen.add(part);
    if (!shell.tvOS) screen.add(b_x);
    strip->x = placeOf(index);
    // The strip was placed without a drag or a glide, whose callbacks would otherwise do this.
    hideWhatIsFar();
    turnTo(index);
    shell.tvOS ? tvOSUpdateDirArrows(0) : updateDirArrows();
    onViewed(page);
    // Last, because a new selection starts a glide: the strip already stands at its goal, so
    // nothing is seen to move.
    if (shell.tvOS) siriPicsView->setSelected(pictures[index]);
}

// Leaves a remote control's glide running, which can still report its picture after the closing;
// glides() tells of it.
void GalleryPictures::quitPictures(bool now) {
    drag.stop();
    firstMove = nullptr;
    for (const auto& part : {strip, b_x, dir_l, dir_r, pg}) part->leave();
    for (const auto& sign : {dir_l, dir_r, pg}) {
        // A fade still under way would overwrite the alpha set here. The reset is needed because a
        // drag may have faded the signs out, and putPicture() doesn't fade them in for a finger.
        shell.stage.tweens.killOf(sign.get());
        sign->alpha = 1;
    }
    brighten(shell, now);
}

void GalleryPictures::turnTo(std::size_t index) {
    page = index;
    pg->gotoAndStop(static_cast<int>(index) + 1);
}

// Notes where finger and strip start, for restAt() to measure from. The signs stay until the first
// move, so a mere press doesn't make them flicker.
void GalleryPictures::downHandler() {
    dragX = shell.stage.pointerAt().x;
    picturesDragX = strip->x;
    drag.downHandler();
    firstMove = screen.moved.listen([this](const PointerEvent&) { startDragHandler(); });
}

void GalleryPictures::startDragHandler() {
    firstMove = nullptr;
    hidePictureButtons();
}

// From a picture that stood still, the finger gets no further than to the next one.
double GalleryPictures::restAt(double& swing) {
    // If the finger never moved, the listener is still there, and a later move would hide the
    // signs.
    firstMove = nullptr;
    const double before =
        (placeOf(0) - picturesDragX) / picsPageWidth; // in pages, as is what follows
    double wanted;
    // A slow release goes by the way of the finger. From page 2, 130 pixels to the right lead to
    // page 1, while 60 lead back to 2.
    if (std::abs(swing) < vscrollMin) {
        const double way = shell.stage.pointerAt().x - dragX;
        swing = way > 0 ? 1 : -1;
        wanted = nearest(before) - (std::abs(way) > vscrollAutoDragMargin ? swing : 0);
    } else {
        // A flick goes by where it would carry the strip. With pages of 900, page 1 pulled 100 to
        // the left and a swing of -120, it is (900 + 100 + 600) / 900 = 1.78, so page 2.
        swing *= vscrollImpulse;
        const double now = (placeOf(0) - strip->x - swing) / picsPageWidth;
        wanted = nearest(std::clamp(now, before - 1, before + 1));
    }
    // Pulling right on the first page asks for -1 and gets 0.
    newPage = std::clamp<int>(wanted, 0, pictures.size() - 1);
    updateDirArrows(newPage);
    return placeOf(newPage);
}

void GalleryPictures::siriPictureSelectionChanged() {
    turnTo(siriPicsView->selection()->position);
    tvOSUpdateDirArrows();
    // Otherwise two glides would pull the same strip to different places.
    if (siriGlide) siriGlide->kill();
    siriGlide = shell.stage.tweens.move(property(strip, &Node::x), placeOf(page), siriGliding,
                                        {.ease = exponentialOut,
                                         .onUpdate = [this] { hideWhatIsFar(); },
                                         .onComplete = [this] { onViewed(page); }});
}

// The signs around the picture

void GalleryPictures::updateDirArrows(int index) const {
    // The arrows are switched by visible here and faded by alpha elsewhere, so fading the signs in
    // again doesn't bring back an arrow that leads nowhere.
    const std::size_t shown = index < 0 ? page : index;
    dir_l->visible = shown > 0;
    // Written as a sum, since size() - 1 would wrap around for an empty strip.
    dir_r->visible = shown + 1 < pictures.size();
}

void GalleryPictures::tvOSUpdateDirArrows(double seconds) const {
    const auto update = [&](const NodeRef& arrow, bool shown) {
        // An arrow goes twice as fast as it comes: 0.125 seconds against 0.25 by default.
        fade(arrow, shown, shown ? seconds : seconds / 2);
    };
    update(dir_l, page > 0);
    update(dir_r, page + 1 < pictures.size());
}

void GalleryPictures::showPictureButtons() const {
    for (const auto& sign : {dir_l, dir_r, pg}) fade(sign, true, signsFading);
}

void GalleryPictures::hidePictureButtons() const {
    for (const auto& sign : {dir_l, dir_r, pg}) fade(sign, false, signsFading);
}

void GalleryPictures::fade(const NodeRef& sign, bool shown, double seconds) const {
    if (seconds == 0) sign->alpha = shown; // a tween only begins with the next frame
    shell.stage.tweens.move(property(sign, &Node::alpha), shown, seconds, {.ease = linear});
}
