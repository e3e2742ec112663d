// The Settings screen is what a TV has in place of the title screen's settings: a row of buttons
// for the remote control. It is the root of its own content package.
#pragma once

#include "home/ClearAlert.h"
#include "home/CreditsRoll.h"
#include "screen/SoundSwitch.h"

class Settings : public Clip {
public:
    Settings(std::shared_ptr<const Timeline> timeline, const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onBack;
    std::function<void()> onClear; // the player wants to begin the whole game anew

    std::string version;

    const std::shared_ptr<Clip> b_music, b_sfx, b_info, b_clear;
    const std::shared_ptr<Clip> title; // over the credits
    const std::shared_ptr<ClearAlert> clearAlert;

    void quitClearAlert(bool now = false) { clearAlert->close(now); }

private:
    void reinit(); // at every showing
    void siriMenuButtonHandler();
    void infoClick();
    void putCredits();
    void siriCreditsSwipeHandler(Swipe swipe);
    void quitCredits();
    void showForeground(bool visible); // what the credits take the place of

    const GameShell& shell;
    const std::shared_ptr<Clip> backdrop;
    const SoundSwitch music, effects;
    std::unique_ptr<CreditsRoll> credits;     // once they have been asked for
    const std::shared_ptr<SiriView> siriView; // the row of buttons
    const std::shared_ptr<SiriView> siriCreditsView = std::make_shared<SiriView>(*this);
    std::vector<Listener> listeners;
};
