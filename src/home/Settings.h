// The Settings screen is where a player at a TV can begin the whole game anew. It is the root of
// its own content package.
#pragma once

#include "home/ClearAlert.h"

class Settings : public Clip {
public:
    Settings(std::shared_ptr<const Timeline> timeline, const GameShell& shell);

    // Reports to the application; each may be absent.
    std::function<void()> onBack;
    std::function<void()> onClear;

    std::string version;

    void quitClearAlert(bool now = false) { clearAlert->close(now); }

private:
    ScreenButtons buttons;
    std::shared_ptr<ClearAlert> clearAlert;
    Listener appearing;
};
