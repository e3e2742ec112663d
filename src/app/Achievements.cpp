#include "app/Achievements.h"

#include "utils/EndingStateManager.h"

Achievements::Achievements(GameServices& services, const Installation& installation,
                           const GameShell& shell)
    : services(services)
    , installation(installation)
    , shell(shell) {
    for (const auto& [key, achievement] : installation.achievements)
        services.titles[identifierOf(key)] = achievement.title;
}

std::string Achievements::identifierOf(const std::string& achievementId) const {
    const auto found = installation.achievements.find(achievementId);
    const bool renamed = shell.android && found != installation.achievements.end();
    return renamed ? found->second.identifier : achievementId;
}

void Achievements::unlockAchievement(const std::string& achievementId) const {
    if (services.achievementsSupported()) services.unlock(identifierOf(achievementId));
}

void Achievements::gameServicesAchievementsList() const {
    if (services.achievementsSupported()) services.showAchievements();
}

void Achievements::levelAchievement(std::uint32_t levelIndex) const {
    if (levelIndex >= shell.numLevels && shell.stateObject.end > 0) {
        unlockAchievement("levels_all");
        const EndingStateManager& endings = shell.endingsManager;
        if (endings.getEnding(0) == EndingStateManager::ENDING_VIEWED &&
            endings.getEnding(1) == EndingStateManager::ENDING_VIEWED)
            unlockAchievement("levels_all_finals");
    }
    for (const std::uint32_t levels : {40, 30, 20, 10})
        if (levelIndex >= levels) unlockAchievement("levels_" + std::to_string(levels));
}
