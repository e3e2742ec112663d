/*
 * Stands between the game's keys for achievements and the identifiers that the service knows them
 * by. Unlocking translates a key to an identifier on Android, and showing the list translates
 * identifiers back to keys. Progress in the level table is turned into keys here too.
 */
#include "app/Achievements.h"

#include "utils/EndingStateManager.h"

Achievements::Achievements(GameServices& services, const Installation& installation,
                           const GameShell& shell)
    : services(services)
    , installation(installation)
    , shell(shell)
    , list(shell) {
    // The service keeps a pointer to this object, which therefore has to stay where it is for as
    // long as the service may call.
    services.onShowAchievements = [this] { list.open(unlockedKeys()); };
}

std::set<std::string> Achievements::unlockedKeys() const {
    std::set<std::string> keys = services.unlocked(); // those that go by no other name
    // An identifier stays in the set beside its key, which does no harm: the list only looks up
    // the names of its pictures.
    for (const auto& [key, identifier] : installation.achievements)
        if (services.unlocked().contains(identifier)) keys.insert(key);
    return keys;
}

std::string Achievements::identifierOf(const std::string& achievementId) const {
    // A key without an entry in the installation goes to the service unchanged.
    const auto found = installation.achievements.find(achievementId);
    const bool renamed = shell.android && found != installation.achievements.end();
    return renamed ? found->second : achievementId;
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
    // Each mark that has been reached is unlocked, not just the highest: index 25 unlocks
    // levels_20 and levels_10.
    for (const std::uint32_t levels : {40, 30, 20, 10})
        if (levelIndex >= levels) unlockAchievement("levels_" + std::to_string(levels));
}
