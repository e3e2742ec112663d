/*
 * Joins the wall of thumbnails with the large pictures, which know nothing of each other. A tap on
 * a thumbnail opens its picture, and each report of a viewed picture comes back here to take off
 * the badge and set the bit. What counts as new is asked of the thumbnails, so setState() has to
 * run before a view can be counted.
 */
#include "menu/Gallery.h"

#include "audio/AudioController.h"
#include "screen/PartOf.h"
#include "utils/BitmaskUtils.h"

Gallery::Gallery(const GameShell& shell)
    : MenuScreen(shell, "gallery.pack") {}

bool Gallery::readContent(Clip& picture) {
    const NodeRef wall = picture.child("thumbnails");
    if (!wall || !wall->child("picture_1")) return false;
    thumbnails = std::make_unique<GalleryThumbnails>(
        shell, *wall, [this](std::size_t index) { thumbnailClickHandler(index); });
    thumbnails->siriThumbsView->onMenuButtonPress = [this](const KeyEvent&) { back(); };
    pictures = std::make_unique<GalleryPictures>(shell, *this, picture);
    pictures->onViewed = [this](std::size_t index) { checkPictureViewedState(index); };
    pictures->onBack = [this] { picturesBackClickHandler(); };

    const auto b_back = partOf(picture, "b_back");
    setUpButton(*b_back, shell.leftEdge() + bsMargin, [this] { back(); });
    if (shell.tvOS) b_back->leave();
    return true;
}

void Gallery::forgetContent() {
    pictures = nullptr;
    thumbnails = nullptr;
}

void Gallery::appear() {
    shell.darkOverlay->alpha = 0;
    thumbnails->setState();
    pictures->setState();
    if (!shell.tvOS) return;
    thumbnails->focus(0);
    shell.giveRemoteTo(thumbnails->siriThumbsView);
}

void Gallery::quit() {
    if (pictures && pictures->isOpen()) pictures->quitPictures(true);
    openToPointer(false);
}

void Gallery::vanish() {
    thumbnails->rest();
}

void Gallery::back() {
    if (pictures->isOpen()) return picturesBackClickHandler();
    // A glide reports its picture only at its end. By then vanish() may have cleared the badges,
    // and the view would be lost, so it is counted now.
    if (pictures->glides()) checkPictureViewedState(pictures->currentPage());
    thumbnails->siriThumbsView->setSelected(nullptr);
    MenuScreen::back();
}

void Gallery::thumbnailClickHandler(std::size_t index) {
    shell.audioController.playSFXSound("menuGallery");
    shell.giveRemoteTo(pictures->siriPicsView);
    pictures->putPicture(index);
}

void Gallery::picturesBackClickHandler() {
    shell.audioController.playSFXSound("back");
    shell.giveRemoteTo(thumbnails->siriThumbsView);
    // The focus follows the pages: who opened picture 2 and went on to 4 finds himself at
    // thumbnail 4.
    thumbnails->focus(pictures->currentPage());
    pictures->quitPictures();
}

void Gallery::checkPictureViewedState(std::size_t index) {
    // Views are reported repeatedly, and also for empty frames. Without a badge there is nothing
    // to count.
    if (!thumbnails->isNew(index)) return;
    const std::uint32_t before = shell.stateObject.extraViewed;
    const std::uint32_t extraViewed = BitmaskUtils::uintSetBit(before, index);
    // A newly set bit makes the number larger: 5 with bit 1 becomes 7.
    if (extraViewed > before) {
        if (onViewedChange) onViewedChange(extraViewed);
        shell.unlockAchievement("extras_photo_viewed");
    }
    thumbnails->hidePicNewAlert(index);
}
