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

    void quitClearAlert(bool now = false) { clearAlert->close(now); }

private:
    void appear();
    void quit();
    void putCredits();
    void quitCredits();
    void showButtons(bool visible);

    const GameShell& shell;
    const std::shared_ptr<Clip> title;
    const SoundSwitch music, effects;
    const std::shared_ptr<ClearAlert> clearAlert;
    std::unique_ptr<CreditsRoll> credits; // once they have been asked for
    const std::shared_ptr<SiriView> row;
    const std::shared_ptr<SiriView> creditsView = std::make_shared<SiriView>();
    std::vector<Listener> listeners;
};
