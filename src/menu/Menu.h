// The Menu is the level map: all levels in a row, which the player pulls along to choose one of
// those that he has reached.
#pragma once

#include "menu/MenuFocus.h"
#include "menu/MenuLevels.h"
#include "menu/MenuPortals.h"
#include "menu/MenuScreen.h"
#include "menu/StripDrag.h"
#include "screen/LoopedClip.h"

class Menu : public MenuScreen {
public:
    explicit Menu(const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void(std::uint32_t index)> onPlay; // the level's place in the table
    std::function<void()> onGallery;
    std::function<void()> onSettings; // with a remote control only

    // The number, from 1, of the level in the middle when the map is shown next; 0 for the
    // furthest that is open, which also serves for any beyond it.
    std::uint32_t centerLevel = 0;

    void quit() override;

private:
    bool readContent(Clip& picture) override;
    void forgetContent() override;
    void appear() override;
    void vanish() override;

    void setUpButtons(const Clip& picture);
    void setUpTouch();
    void setUpRemote();

    void downHandler(const PointerEvent& press);
    void levelClickHandler(int index);
    void gallery() { leaveBy("menuGallery", onGallery); }
    void settings() { leaveBy("menuGallery", onSettings); }

    std::shared_ptr<Clip> b_back, b_settings;  // at the left edge of a phone, and of a TV
    std::shared_ptr<Clip> b_gal, pic_new;      // the gallery's button and its badge
    std::unique_ptr<LoopedClip> newExtraTween; // shows the badge while there is a new picture
    std::unique_ptr<MenuLevels> levels;

    // A finger has the first three, a remote control has the last.
    Listener presses;
    std::unique_ptr<StripDrag> drag;
    std::unique_ptr<MenuPortals> portals;
    std::unique_ptr<MenuFocus> focus;
};
