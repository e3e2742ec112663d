// The Menu is the level map: all levels in a row, of which the player can play those that he has
// reached.
#pragma once

#include "home/ScreenButtons.h"

class Menu : public Node {
public:
    explicit Menu(const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onContentLoaded, onContentFailed;
    std::function<void()> onBack;
    std::function<void(std::uint32_t index)> onPlay; // the level's place in the table
    std::function<void()> onGallery;
    std::function<void()> onSettings;

    // The number, from 1, of the level in the middle when the map is shown next; 0 for the
    // furthest that is open.
    std::uint32_t centerLevel = 0;

    void loadContent();

private:
    void readContent(const NodeRef& picture);
    void appear();
    void vanish();

    bool isOpen(std::uint32_t number) const;
    double stripAt(std::uint32_t number) const; // where it is when that level is in the middle
    void center(std::uint32_t number);
    void dragStrip();

    void play(std::uint32_t number);
    void leaveBy(const char* sound, const std::function<void()>& report);

    const GameShell& shell;
    ScreenButtons buttons;
    std::shared_ptr<Package> content;
    NodeRef strip; // of the levels
    std::vector<std::shared_ptr<Clip>> levels;
    std::uint32_t furthest = 1; // level that is open, by its number
    std::uint32_t middle = 1;
    double gripped = 0; // where the strip was when the finger came down
    std::vector<Listener> listeners;
    Listener letGo;
};
