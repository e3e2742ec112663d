// A MenuScreen shows what its own content package holds, which it reads once and keeps until it is
// told to let go of it. The back key and a button at its left edge lead away from it.
#pragma once

#include "screen/GameShell.h"

class MenuScreen : public Node {
public:
    static constexpr double bsMargin = 187; // from the buttons to the sides of the screen

    // Reports to the application; each may be absent.
    std::function<void()> onContentLoaded, onContentFailed;
    std::function<void()> onBack;

    void loadContent();
    void unloadContent(); // the screen is empty again
    bool contentLoaded() const { return content != nullptr; }

    // Ends what the player's finger has begun. The screen does so whenever it leaves the stage.
    virtual void quit() = 0;

protected:
    MenuScreen(const GameShell& shell, std::string packageName);

    // Whether the picture has what the screen can't do without.
    virtual bool readContent(Clip& picture) = 0;
    virtual void forgetContent() = 0;

    virtual void appear() = 0;
    virtual void vanish() = 0;
    virtual void back() { leaveBy("back", onBack); }

    void setUpButton(Clip& button, double x, std::function<void()> press);

    // What the player does next is for the next screen.
    void leaveBy(const char* sound, const std::function<void()>& report);

    const GameShell& shell;

private:
    bool readPackage();

    const std::string packageName;
    std::shared_ptr<Package> content;
    std::vector<Listener> listeners;
    Listener backKey;
};
