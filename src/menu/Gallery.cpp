#include "menu/Gallery.h"

#include "audio/AudioController.h"
#include "home/BackKey.h"
#include "player/PartOf.h"
#include "utils/BitmaskUtils.h"

namespace {

constexpr double bsMargin = 187; // from the back button to the side of the screen

} // namespace

Gallery::Gallery(const GameShell& shell)
    : shell(shell) {}

void Gallery::loadContent() {
    const auto tell = [](const std::function<void()> report) {
        if (report) report();
    };
    const auto loaded = [this, tell](std::shared_ptr<Package> package) {
        content = std::move(package);
        tell(readContent() ? onContentLoaded : onContentFailed);
    };
    const auto failed = [this, tell](const std::string&) { tell(onContentFailed); };
    shell.stage.load(shell.installDirectory / "assets" / "gallery.pack", loaded, failed);
}

bool Gallery::readContent() {
    const auto picture = content->root();
    const NodeRef wall = picture ? picture->child("thumbnails") : nullptr;
    if (!wall || !wall->child("picture_1")) return false;
    add(picture);
    thumbnails = std::make_unique<GalleryThumbnails>(
        shell, *wall, [this](std::size_t index) { putPicture(index); });
    thumbnails->siriThumbsView->onMenuButtonPress = [this] { back(); };
    pictures = std::make_unique<GalleryPictures>(shell, *this, *picture);
    pictures->onViewed = [this](std::size_t index) { checkPictureViewedState(index); };
    pictures->onBack = [this] { quitPictures(); };

    const auto button = partOf(*picture, "b_back");
    button->x = bsMargin - shell.container->x / shell.container->scaleX;
    button->childrenTakePointer = false;
    if (shell.tvOS) button->leave();
    if (shell.initScaleUpButton) shell.initScaleUpButton(*button, 1.1);
    listeners = {button->clicked.listen([this](const PointerEvent&) { back(); }),
                 shown.listen([this] { appear(); }), hidden.listen([this] { vanish(); })};
    return true;
}

void Gallery::appear() {
    openToPointer(true);
    shell.darkOverlay->alpha = 0;
    thumbnails->setState();
    pictures->setState();
    if (shell.tvOS) {
        thumbnails->focus(0);
        shell.siriController.view = thumbnails->siriThumbsView;
    } else {
        backKey = listenToBackKey(shell.stage, [this] {
            if (pictures->isOpen())
                quitPictures();
            else if (childrenTakePointer) // else the player is on his way already
                back();
        });
    }
}

void Gallery::vanish() {
    backKey = nullptr;
    thumbnails->rest();
}

void Gallery::back() {
    shell.audioController.playSFXSound("back");
    openToPointer(false);
    shell.siriController.view = {};
    thumbnails->siriThumbsView->setSelected(nullptr);
    if (onBack) onBack();
}

void Gallery::putPicture(std::size_t index) {
    shell.audioController.playSFXSound("menuGallery");
    shell.siriController.view = pictures->siriPicsView;
    pictures->putPicture(index);
}

void Gallery::quitPictures() {
    shell.audioController.playSFXSound("back");
    shell.siriController.view = thumbnails->siriThumbsView;
    thumbnails->focus(pictures->currentPage());
    pictures->quitPictures();
}

void Gallery::checkPictureViewedState(std::size_t index) {
    if (!thumbnails->isNew(index)) return;
    const std::uint32_t before = shell.stateObject.extraViewed;
    const std::uint32_t extraViewed = BitmaskUtils::uintSetBit(before, index);
    if (extraViewed > before) {
        if (onViewedChange) onViewedChange(extraViewed);
        shell.unlockAchievement("extras_photo_viewed");
    }
    thumbnails->hidePicNewAlert(index);
}
