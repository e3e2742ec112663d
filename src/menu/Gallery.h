// The Gallery shows the pictures that the player has found in the levels, and empty frames for
// those that he hasn't. Each of them can be looked at from near.
#pragma once

#include "menu/GalleryPictures.h"
#include "menu/GalleryThumbnails.h"

class Gallery : public Node {
public:
    explicit Gallery(const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onContentLoaded, onContentFailed;
    std::function<void()> onBack;
    std::function<void(std::uint32_t extraViewed)> onViewedChange; // with the picture just viewed

    void loadContent();
    bool contentLoaded() const { return pictures != nullptr; }

private:
    bool readContent(); // whether there is a picture in it
    void appear();
    void vanish();
    void back();

    void putPicture(std::size_t index);
    void quitPictures();
    void checkPictureViewedState(std::size_t index);

    const GameShell& shell;
    std::shared_ptr<Package> content;
    std::unique_ptr<GalleryThumbnails> thumbnails;
    std::unique_ptr<GalleryPictures> pictures;
    std::vector<Listener> listeners;
    Listener backKey;
};
