// The GalleryThumbnails hang on the gallery's wall, one for each extra. Those that the player has
// found show what they are, and carry a badge until he has looked at their pictures.
#pragma once

#include "screen/GameShell.h"
#include "screen/LoopedClip.h"

#include <map>

class GalleryThumbnails {
public:
    // A thumbnail is told by its place, from 0.
    GalleryThumbnails(const GameShell& shell, const Node& wall,
                      std::function<void(std::size_t index)> onTap);

    void setState(); // from what the player has found
    void rest() { picsNewAlerts.clear(); }

    bool isNew(std::size_t index) const { return picsNewAlerts.contains(index); }
    void hidePicNewAlert(std::size_t index) { picsNewAlerts.erase(index); }

    // For a remote control.
    const std::shared_ptr<SiriView> siriThumbsView;
    void focus(std::size_t index) const { siriThumbsView->setSelected(thumbnails.at(index)); }

private:
    void setUpFocus(std::function<void(std::size_t index)> onTap);

    const GameShell& shell;
    std::vector<std::shared_ptr<Clip>> thumbnails;
    std::vector<std::shared_ptr<Clip>> badges;                        // of all thumbnails
    std::map<std::size_t, std::unique_ptr<LoopedClip>> picsNewAlerts; // the badges to be seen
    std::vector<Listener> listeners;
};
