#include "device/GameServices.h"

#include "data/DataError.h"
#include "device/Log.h"
#include "device/System.h"

GameServices::Account GameServices::Account::fromObject(const Value& object) {
    Account account;
    account.signedIn = object["signedIn"].truth();
    for (const Value& identifier : object["achievements"].items())
        account.achievements.insert(identifier.textOr(""));
    for (const Value& game : object["games"].items()) {
        const std::string name = game["name"].textOr("");
        const Bytes* data = game["data"].bytes();
        account.games[name] = {name, game["description"].textOr(""), data ? *data : Bytes()};
    }
    return account;
}

Value GameServices::Account::toObject() const {
    std::vector<Value> list;
    for (const auto& [name, game] : games)
        list.push_back(Value::object(
            {{"name", name}, {"description", game.description}, {"data", game.data}}));
    return Value::object({{"signedIn", signedIn},
                          {"achievements", Value::list({achievements.begin(), achievements.end()})},
                          {"games", Value::list(std::move(list))}});
}

GameServices::GameServices(Kind kind, const std::filesystem::path& folder,
                           std::function<void(std::function<void()>)> later)
    : tell(showMessage)
    , kind(kind)
    , file(folder, kind == Kind::GooglePlayGames ? "services.dat" : "services-tv.dat")
    , later(std::move(later)) {
    if (const auto kept = file.read()) account = Account::fromObject(*kept);
}

void GameServices::keep(Account changed) {
    file.write(changed.toObject());
    account = std::move(changed);
}

// Does the work, which gives the answer, at once. The answer comes later.
void GameServices::request(std::string_view name, const std::function<Done()>& work,
                           Failed failed) {
    const auto trouble = troubles.find(name);
    if (trouble != troubles.end() && trouble->second.empty()) return;
    try {
        if (trouble != troubles.end()) throw DataError(trouble->second);
        later(work());
    } catch (const DataError& error) {
        later([failed = std::move(failed), why = std::string(error.what())] { failed(why); });
    }
}

GameServices::Availability GameServices::playServices() const {
    const auto trouble = troubles.find("play services");
    if (trouble == troubles.end()) return Availability::Available;
    return trouble->second.empty() ? Availability::Missing : Availability::Fixable;
}

void GameServices::showPlayServicesDialog() const {
    tell(troubles.at("play services"));
}

void GameServices::start(const std::optional<Descriptor>& wanted, Done started, Failed failed) {
    const auto work = [&] {
        descriptor = wanted;
        return started;
    };
    request("start", work, failed);
}

void GameServices::signIn(Done signedIn, Failed failed) {
    const auto work = [&] {
        if (!descriptor) throw DataError("There is no service to sign in to");
        Account changed = account;
        changed.signedIn = true;
        keep(std::move(changed));
        return signedIn;
    };
    request("sign in", work, failed);
}

// Achievements

void GameServices::unlock(const std::string& identifier) {
    if (account.achievements.contains(identifier)) return;
    Account changed = account;
    changed.achievements.insert(identifier);
    try {
        keep(std::move(changed));
    } catch (const DataError& error) {
        debugLog(error.what());
    }
}

void GameServices::showAchievements() const {
    if (onShowAchievements) onShowAchievements();
}

// Saved games

bool GameServices::savedGamesSupported() const {
    return signedIn() && descriptor->savedGames && works("saved games");
}

void GameServices::list(Listed listed, Failed failed) {
    const auto work = [&]() -> Done {
        std::vector<SavedGame> games;
        for (const auto& [name, game] : account.games) games.push_back(game);
        return [listed, games] { listed(games); };
    };
    request("list", work, failed);
}

void GameServices::open(const std::string& uniqueName, Opened opened, Failed failed) {
    const auto work = [&]() -> Done {
        const auto game = account.games.find(uniqueName);
        if (game == account.games.end()) throw DataError("There is no saved game " + uniqueName);
        return [opened, game = game->second] { opened(game); };
    };
    request("open", work, failed);
}

void GameServices::create(const std::string& uniqueName, Opened created, Failed failed) {
    const auto work = [&]() -> Done {
        const SavedGame game{uniqueName};
        Account changed = account;
        changed.games.emplace(uniqueName, game);
        keep(std::move(changed));
        return [created, game] { created(game); };
    };
    request("create", work, failed);
}

void GameServices::save(const SavedGame& game, Done saved, Failed failed) {
    const auto work = [&] {
        Account changed = account;
        changed.games[game.uniqueName] = game;
        keep(std::move(changed));
        return saved;
    };
    request("save", work, failed);
}

void GameServices::erase(const std::string& uniqueName, Done erased, Failed failed) {
    const auto work = [&] {
        Account changed = account;
        changed.games.erase(uniqueName);
        keep(std::move(changed));
        return erased;
    };
    request("delete", work, failed);
}
