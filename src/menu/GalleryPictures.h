// The GalleryPictures are looked at one at a time, in front of the darkened gallery. The player
// goes from one to the next with his finger or with a remote control.
#pragma once

#include "menu/StripDrag.h"

class GalleryPictures {
public:
    // `content` has the pictures side by side, and the signs that are shown around them.
    GalleryPictures(const GameShell& shell, Node& screen, const Node& content);

    std::function<void(std::size_t index)> onViewed; // a picture, counted from 0, stands still
    std::function<void()> onBack;                    // the player has seen enough

    void setState() const; // from what the player has found

    void putPicture(std::size_t index);
    void quitPictures();
    bool isOpen() const { return screen.holds(*strip); }

    std::size_t currentPage() const { return page; }

    const std::shared_ptr<SiriView> siriPicsView = std::make_shared<SiriView>();

private:
    void setUpTouch();
    void setUpRemote();

    void press();
    double restAt(double& swing);
    void siriPictureSelectionChanged();

    double placeOf(std::size_t index) const; // of the strip, while it shows the picture
    void hideWhatIsFar() const;
    void turnTo(std::size_t index);
    void fade(const NodeRef& sign, bool shown, double seconds) const;
    void updateDirArrows(double appearing, double vanishing) const;

    const GameShell& shell;
    Node& screen;
    const std::shared_ptr<Clip> strip, closeButton, leftArrow, rightArrow, pageIndicator;
    std::vector<std::shared_ptr<Clip>> pictures;
    double pageWidth = 0; // from one picture to the next
    std::size_t page = 0;

    StripDrag drag;
    double dragX = 0;         // where the finger came down, in pixels
    double picturesDragX = 0; // and where the strip was then
    std::vector<Listener> listeners;
    Listener firstMove;
};
