#include "menu/Gallery.h"

#include "audio/AudioController.h"
#include "utils/BitmaskUtils.h"

Gallery::Gallery(const GameShell& shell)
    : shell(shell)
    , buttons(shell, *this) {
    listeners = {shown.listen([this] { appear(); })};
}

void Gallery::loadContent() {
    const auto loaded = [this](std::shared_ptr<Package> package) {
        content = std::move(package);
        if (content->root()) readContent(content->root());
        if (const auto report = onContentLoaded) report();
    };
    const auto failed = [this](const std::string&) {
        if (const auto report = onContentFailed) report();
    };
    shell.stage.load(shell.installDirectory / "assets" / "gallery.pack", loaded, failed);
}

void Gallery::readContent(const NodeRef& picture) {
    add(picture);
    const auto back = [this] {
        shell.audioController.playSFXSound("back");
        openToPointer(false);
        if (onBack) onBack();
    };
    buttons.add(*picture, "b_back", Key::Back, back);
    buttons.add(Key::Menu, back);

    const NodeRef frames = picture->child("thumbnails");
    if (!frames) return;
    while (const auto next =
               frames->child<Clip>("picture_" + std::to_string(thumbnails.size() + 1))) {
        const auto index = std::uint32_t(thumbnails.size());
        thumbnails.push_back(next);
        listeners.push_back(
            next->clicked.listen([this, index](const PointerEvent&) { look(index); }));
    }
}

void Gallery::appear() {
    openToPointer(true);
    shell.darkOverlay->alpha = 0;
    for (std::uint32_t index = 0; index < thumbnails.size(); ++index)
        thumbnails[index]->gotoAndStop(
            BitmaskUtils::uintGetBit(shell.stateObject.extra, index) ? 2 : 1);
}

void Gallery::look(std::uint32_t picture) {
    const ProgressRecord& record = shell.stateObject;
    const bool isNew = BitmaskUtils::uintGetBit(record.extra, picture) &&
                       !BitmaskUtils::uintGetBit(record.extraViewed, picture);
    if (!isNew || !onViewedChange) return;
    onViewedChange(BitmaskUtils::uintSetBit(record.extraViewed, picture));
    shell.unlockAchievement("extras_photo_viewed");
}
