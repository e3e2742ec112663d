// Home is the title screen: the game's name and the play button over a picture that tells how the
// story ended last. It is the root of its own content package.
#pragma once

#include "home/ClearAlert.h"

class Home : public Clip {
public:
    Home(std::shared_ptr<const Timeline> timeline, const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onPlay;
    std::function<void()> onClear;           // the player wants to begin the whole game anew
    std::function<void()> onAnimationLoaded; // the background is there, or can't be had

    std::string version;
    std::string twiUrl, fbUrl, ytUrl; // the maker's pages and the trailer

    // Puts another picture behind everything. It goes whenever Home does.
    void loadAnimation(const std::filesystem::path& url);

    void quitClearAlert(bool now = false) { clearAlert->close(now); }

    // The achievements can be shown only to a player who is signed in.
    void androidCheckGameServicesLogOn();

private:
    void appear();
    void unloadAnimation();
    void play();
    void showAchievements() const;

    const GameShell& shell;
    ScreenButtons buttons;
    std::shared_ptr<ClearAlert> clearAlert;
    std::shared_ptr<Package> animation;
    std::vector<Listener> listeners;
};
