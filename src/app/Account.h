// The Account is the player's at the game service. It signs him in when the game starts, and
// remembers it when that is refused, so that he isn't asked at every start.
#pragma once

#include "app/Achievements.h"

class Account {
public:
    Account(GameServices& services, const Achievements& achievements, const GameShell& shell,
            const std::filesystem::path& folder);

    // The service that was started; none where the device has none to offer.
    std::optional<GameServices::Descriptor> gameService;

    // Starts the service. `done` is called once: as soon as it is known whether the player is
    // signed in, or when nobody would wait for that any longer.
    using Done = std::function<void(bool signedIn)>;
    void start(const std::string& projectNumber, Done done);

    // The registry's "AndroidGSLogOn" tells whether the service can show the player what he has
    // achieved. That may have changed while he was elsewhere.
    void refresh() const;

    // Whether the player would rather not be asked to sign in.
    bool getGooglePlayServicesDenied();
    void setGooglePlayServicesDenied(bool denied) const;

private:
    std::optional<GameServices::Descriptor> chooseService(const std::string& projectNumber) const;
    void publish() const;
    void signIn(Done done);
    void setLogOn(bool on) const;

    GameServices& services;
    const Achievements& achievements;
    const GameShell& shell;
    RecordFile file;
};
