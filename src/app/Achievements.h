// The Achievements are what the game service honours a player for. The game names each by a key.
#pragma once

#include "app/AchievementList.h"
#include "app/Installation.h"
#include "device/GameServices.h"
#include "screen/GameShell.h"

class Achievements {
public:
    Achievements(GameServices& services, const Installation& installation, const GameShell& shell);

    void unlockAchievement(const std::string& achievementId) const;

    // Shows the player's achievements, where the service can do that.
    void gameServicesAchievementsList() const;

    // Unlocks what the player has earned by going on to a place in the level table.
    void levelAchievement(std::uint32_t levelIndex) const;

private:
    std::string identifierOf(const std::string& achievementId) const;
    std::set<std::string> unlockedKeys() const;

    GameServices& services;
    const Installation& installation;
    const GameShell& shell;
    AchievementList list;
};
