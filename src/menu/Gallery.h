// The Gallery shows the pictures of the extras that the player has found.
#pragma once

#include "home/ScreenButtons.h"

class Gallery : public Node {
public:
    explicit Gallery(const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onContentLoaded, onContentFailed;
    std::function<void()> onBack;
    std::function<void(std::uint32_t extraViewed)> onViewedChange; // with the picture just viewed

    void loadContent();
    bool contentLoaded() const { return content != nullptr; }

private:
    void readContent(const NodeRef& picture);
    void appear();
    void look(std::uint32_t picture);

    const GameShell& shell;
    ScreenButtons buttons;
    std::shared_ptr<Package> content;
    std::vector<std::shared_ptr<Clip>> thumbnails;
    std::vector<Listener> listeners;
};
