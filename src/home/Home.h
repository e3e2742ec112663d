// Home is the title screen: the game's name and the play button over a picture that tells how the
// story ended last. On a phone it has the settings at its left edge and links at its right. It is
// the root of its own content package.
#pragma once

#include "home/ClearAlert.h"
#include "home/CreditsRoll.h"
#include "home/DropDown.h"
#include "screen/SoundSwitch.h"

class Home : public Clip {
public:
    Home(std::shared_ptr<const Timeline> timeline, const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onPlay;
    std::function<void()> onClear;           // the player wants to begin the whole game anew
    std::function<void()> onAnimationLoaded; // the background is there, or can't be had
    std::function<void(const std::string& address)> onLink; // a web page is to be opened

    std::string version;
    std::string twiUrl, fbUrl, ytUrl; // the maker's pages and the trailer, if there are any

    // Puts another picture behind everything. It goes whenever Home does.
    void loadAnimation(const std::filesystem::path& url);
    void unloadAnimation();

    void quitClearAlert(bool now = false) { clearAlert->close(now); }

    // The achievements can be shown only to a player who is signed in.
    void androidCheckGameServicesLogOn(const PointerEvent& = {});

private:
    void setUpForRemote();
    void setUpForFinger();
    void pinToEdges();
    void setUpSettings();
    void setUpSocial();
    void listen(Listener listener) { listeners.push_back(std::move(listener)); }

    void appear();
    void vanish();
    void dimEmptyLinks() const;
    void closeDropDowns();

    void play();
    void putCredits();
    void quitCredits();
    void showForeground(bool visible); // what the credits take the place of
    void openPage(const std::string& label, const std::string& address) const;
    void showAchievements() const;

    const GameShell& shell;
    const std::shared_ptr<Clip> title, b_play, b_back;
    DropDown settings, social;
    const SoundSwitch music, effects;
    const std::shared_ptr<ClearAlert> clearAlert;
    std::unique_ptr<CreditsRoll> credits; // once they have been asked for
    std::shared_ptr<Package> animation;
    const std::shared_ptr<SiriView> siriView = std::make_shared<SiriView>(*this);
    std::vector<Listener> listeners;
    Listener creditsBackKey;
};
