// The GalleryPictures are looked at one at a time, in front of the darkened gallery. The player
// goes from one to the next with his finger or with a remote control.
#pragma once

#include "menu/StripDrag.h"

class GalleryPictures {
public:
    // `content` has the pictures side by side, and the signs that are shown around them.
    GalleryPictures(const GameShell& shell, Node& screen, const Node& content);
    ~GalleryPictures();

    std::function<void(std::size_t index)> onViewed; // a picture, counted from 0, stands still
    std::function<void()> onBack;                    // the player has seen enough

    void setState() const; // from what the player has found

    void putPicture(std::size_t index);
    void quitPictures(bool now = false); // without waiting for the gallery to brighten
    bool isOpen() const { return screen.holds(*strip); }
    bool glides() const { return siriGlide && siriGlide->running(); } // also once it is closed

    std::size_t currentPage() const { return page; }

    const std::shared_ptr<SiriView> siriPicsView;

private:
    void setUpTouch();
    void setUpRemote();

    void downHandler();
    void startDragHandler();
    double restAt(double& swing);
    void siriPictureSelectionChanged();

    double placeOf(std::size_t index) const; // of the strip, while it shows the picture
    void hideWhatIsFar() const;
    void turnTo(std::size_t index);

    // The signs around the picture. An arrow is there only where there is a further picture.
    void updateDirArrows(int index = -1) const; // for that page, or else for the current one
    void tvOSUpdateDirArrows(double seconds = 0.25) const;
    void showPictureButtons() const;
    void hidePictureButtons() const;
    void fade(const NodeRef& sign, bool shown, double seconds) const;

    const GameShell& shell;
    Node& screen;
    const std::shared_ptr<Clip> strip;
    const std::shared_ptr<Clip> b_x, dir_l, dir_r, pg; // close, left, right, and which page it is
    std::vector<std::shared_ptr<Clip>> pictures;
    double picsPageWidth = 0; // from one picture to the next
    std::size_t page = 0;
    std::size_t newPage = 0; // to which the finger has sent the strip
    TweenRef siriGlide;

    StripDrag drag;
    double dragX = 0;         // where the finger came down, in pixels
    double picturesDragX = 0; // and where the strip was then
    std::vector<Listener> listeners;
    Listener firstMove;
};
