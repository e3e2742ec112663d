// The Gallery shows the pictures that the player has found in the levels, and empty frames for
// those that he hasn't. Each of them can be looked at from near.
#pragma once

#include "menu/GalleryPictures.h"
#include "menu/GalleryThumbnails.h"
#include "menu/MenuScreen.h"

class Gallery : public MenuScreen {
public:
    explicit Gallery(const GameShell& shell);

    // Reports the picture just viewed, together with those before. May be absent.
    std::function<void(std::uint32_t extraViewed)> onViewedChange;

    void quit() override;

private:
    bool readContent(Clip& picture) override;
    void forgetContent() override;
    void appear() override;
    void vanish() override;
    void back() override;

    void thumbnailClickHandler(std::size_t index);
    void picturesBackClickHandler();
    void checkPictureViewedState(std::size_t index);

    std::unique_ptr<GalleryThumbnails> thumbnails;
    std::unique_ptr<GalleryPictures> pictures;
};
