/*
 * Chooses a game service for the device, starts it, and puts the functions for achievements into
 * the registry before it tries to sign the player in. Starting and signing in each have a deadline
 * of their own, the second set up only after the first was met, so together they can hold up the
 * caller for about ten seconds. Whichever comes first, the answer or the deadline, calls `done`.
 * On Android a sign-in that fails is stored in a file, and a stored refusal ends later attempts
 * before the service is asked.
 */
#include "app/Account.h"

#include "app/Deadline.h"
#include "data/DataError.h"
#include "device/Log.h"

using Kind = GameServices::Kind;

Account::Account(GameServices& services, const Achievements& achievements, const GameShell& shell,
                 const std::filesystem::path& folder)
    : services(services)
    , achievements(achievements)
    , shell(shell)
    , file(folder, "tvn_gps.dat") {}

void Account::start(const std::string& projectNumber, Done done) {
    if (!services.supported()) return done(false);
    gameService = chooseService(projectNumber);
    const Deadline deadline(shell.stage.tweens, "GAME SERVICE TIMEOUT!", [done] { done(false); });
    const auto gameServicesInitializedHandler = [this, deadline, done] {
        // This comes before the deadline is checked: a service that starts too late still gets its
        // registry entries, and only the signing in and `done` are left out.
        publish();
        if (!deadline.meet()) return;
        // No service was chosen when Play Services are missing or still need repair; then there is
        // nothing to sign in to.
        gameService ? signIn(done) : done(false);
    };
    const auto failed = [deadline, done](const std::string& why) {
        debugLog(why);
        if (deadline.meet()) done(false);
    };
    services.start(gameService, gameServicesInitializedHandler, failed);
}

// Game Center goes first wherever it is supported. When Play Services can be repaired, the player
// sees their dialog, but this start still goes on without a service.
std::optional<GameServices::Descriptor>
Account::chooseService(const std::string& projectNumber) const {
    if (services.supports(Kind::GameCenter)) return {{Kind::GameCenter}};
    switch (services.playServices()) {
    case GameServices::Availability::Available:
        return {{Kind::GooglePlayGames, projectNumber, true}};
    case GameServices::Availability::Fixable:
        services.showPlayServicesDialog();
        return {};
    default:
        debugLog("Google Play Services aren't available on this device");
        return {};
    }
}

void Account::publish() const {
    Registry& registry = shell.stage.registry;
    registry.write("gameService", gameService);
    if (services.achievementsSupported())
        registry.write("unlockAchievement", UnlockAchievement([this](const std::string& key) {
                           achievements.unlockAchievement(key);
                       }));
    // Written even where achievements aren't supported, since the function called here checks that
    // itself.
    registry.write("achievementsList",
                   std::function<void()>([this] { achievements.gameServicesAchievementsList(); }));
}

void Account::signIn(Done done) {
    if (services.signedIn()) {
        setLogOn(services.achievementsSupported());
        return done(true);
    }
    // Comes after the check for a player who is signed in already, so an old refusal doesn't count
    // against him.
    if (shell.android && getGooglePlayServicesDenied()) {
        setLogOn(false);
        return done(false);
    }
    const Deadline deadline(shell.stage.tweens, "SIGN IN TIMEOUT!", [done] { done(false); });
    const auto answered = [this, deadline, done](bool signedIn) {
        // A late answer is still recorded. If it comes after seven seconds, `done(false)` was
        // called at five, yet the registry and the stored refusal follow the answer.
        setLogOn(signedIn && services.achievementsSupported());
        if (shell.android) setGooglePlayServicesDenied(!signedIn);
        if (deadline.meet()) done(signedIn); // else the game has gone on without him
    };
    const auto gameServicesSignInSuccessHandler = [answered] { answered(true); };
    const auto gameServicesSignInFailedHandler = [answered](const std::string& why) {
        debugLog(why);
        answered(false);
    };
    services.signIn(gameServicesSignInSuccessHandler, gameServicesSignInFailedHandler);
}

// All three conditions are asked anew, so a player who has signed out elsewhere turns the flag
// off.
void Account::refresh() const {
    setLogOn(services.supports(Kind::GooglePlayGames) && services.signedIn() &&
             services.achievementsSupported());
}

void Account::setLogOn(bool on) const {
    if (shell.android) shell.stage.registry.write("AndroidGSLogOn", on);
}

bool Account::getGooglePlayServicesDenied() {
    const std::optional<Value> flag = file.read();
    if (!flag) debugLog("tvn_gps.dat not loaded");
    // Without a file nothing counts as denied, and the player is asked.
    return flag && (*flag)["denied"].truth();
}

void Account::setGooglePlayServicesDenied(bool denied) const {
    // A refusal that can't be written is only logged, and the game goes on.
    try {
        file.write(Value::object({{"denied", denied}}));
    } catch (const DataError& error) {
        debugLog(error.what());
    }
}
