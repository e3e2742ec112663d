// The GameServices are where a platform keeps what its players have reached: the achievements of
// each, and saved games that follow them to another device. On this machine they stand in for the
// platform's own and keep everything in a file, one for each kind of service.
//
// Every request is answered once, between two frames.
#pragma once

#include "device/RecordFile.h"

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

struct SavedGame {
    std::string uniqueName;
    std::string description;
    Bytes data;
};

class GameServices {
public:
    enum class Kind { GameCenter, GooglePlayGames };

    // What a game says of itself when it starts the service.
    struct Descriptor {
        Kind kind = Kind::GameCenter;
        std::string projectNumber;
        bool savedGames = false;
    };

    using Done = std::function<void()>;
    using Opened = std::function<void(const SavedGame& game)>;
    using Listed = std::function<void(const std::vector<SavedGame>& games)>;
    using Failed = std::function<void(const std::string& why)>;

    // `later` runs a call between two frames.
    GameServices(Kind kind, const std::filesystem::path& folder,
                 std::function<void(std::function<void()> call)> later);

    // To try out what a game does when things go wrong. A request that stands here fails with the
    // words behind it or, without any, is never answered: "start", "sign in", "list", "open",
    // "create", "save" and "delete". What is offered can be missing too: "service",
    // "achievements", "saved games", and "play services", where words say how the player can help
    // himself.
    std::map<std::string, std::string, std::less<>> troubles;

    // What a platform would show on screens of its own.
    std::function<void(const std::string& text)> tell;
    std::function<void()> onShowAchievements; // may be absent

    bool supported() const { return works("service"); }
    bool supports(Kind service) const { return service == kind; }

    enum class Availability { Available, Fixable, Missing };
    Availability playServices() const;
    void showPlayServicesDialog() const;

    // Starting without a descriptor gives a service that offers nothing.
    void start(const std::optional<Descriptor>& descriptor, Done started, Failed failed);

    bool signedIn() const { return descriptor && account.signedIn; }
    void signIn(Done signedIn, Failed failed);

    bool achievementsSupported() const { return descriptor && works("achievements"); }
    void unlock(const std::string& identifier);
    const std::set<std::string>& unlocked() const { return account.achievements; }
    void showAchievements() const;

    bool savedGamesSupported() const; // for a player who is signed in
    void list(Listed listed, Failed failed);
    void open(const std::string& uniqueName, Opened opened, Failed failed);
    void create(const std::string& uniqueName, Opened created, Failed failed);
    void save(const SavedGame& game, Done saved, Failed failed);
    void erase(const std::string& uniqueName, Done erased, Failed failed);

private:
    struct Account {
        bool signedIn = false;
        std::set<std::string> achievements;
        std::map<std::string, SavedGame> games; // by their unique names

        static Account fromObject(const Value& object);
        Value toObject() const;
    };

    bool works(std::string_view name) const { return !troubles.contains(name); }
    void request(std::string_view name, const std::function<Done()>& work, Failed failed);
    void keep(Account changed);

    const Kind kind;
    RecordFile file;
    const std::function<void(std::function<void()>)> later;
    std::optional<Descriptor> descriptor;
    Account account;
};
