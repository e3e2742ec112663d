#include "app/CloudCopy.h"

#include "app/Deadline.h"
#include "app/Timestamp.h"
#include "data/Amf3.h"
#include "data/DataError.h"
#include "device/Log.h"

namespace {

Value readCopy(const Bytes& data) {
    try {
        return readAmf3(data);
    } catch (const DataError& error) {
        debugLog(error.what());
        return {};
    }
}

Bytes writeCopy(const ProgressRecord& record) {
    Value::Object copy = *record.toObject().object();
    copy.entries.emplace_back("timestamp", writeTimestamp(std::chrono::system_clock::now()));
    return writeAmf3(copy);
}

} // namespace

void CloudCopy::fetch(Fetched done) {
    const Deadline deadline(tweens, "LIST GAMES TIMEOUT!", [done] { done({}); });
    const auto listed = [this, deadline, done](const std::vector<SavedGame>& games) {
        if (!deadline.meet()) return;
        for (const SavedGame& game : games) debugLog(game.uniqueName + ": " + game.description);
        games.empty() ? done({}) : open(games.front().uniqueName, done);
    };
    services.list(listed, [deadline, done](const std::string& why) {
        debugLog(why);
        if (deadline.meet()) done({});
    });
}

void CloudCopy::open(const std::string& uniqueName, Fetched done) {
    const Deadline deadline(tweens, "OPEN GAME TIMEOUT!", [done] { done({}); });
    const auto opened = [this, deadline, done](const SavedGame& game) {
        if (!deadline.meet()) return;
        known = game.uniqueName;
        done(readCopy(game.data));
    };
    services.open(uniqueName, opened, [deadline, done](const std::string& why) {
        debugLog(why);
        if (deadline.meet()) done({});
    });
}

void CloudCopy::save() {
    if (!known.empty()) return write();
    const auto created = [this](const SavedGame& game) {
        known = game.uniqueName;
        write();
    };
    services.create("Tovarin", created, debugLog);
}

void CloudCopy::write() {
    const SavedGame game{known, "Tovarin saved game", writeCopy(record)};
    services.save(
        game, [] { debugLog("The saved game is written"); }, debugLog);
}

void CloudCopy::reset() {
    if (known.empty()) return save();
    const auto failed = [this](const std::string& why) {
        debugLog(why);
        debugLog("Saving reset values...");
        write();
    };
    services.erase(
        known, [] { debugLog("The saved game is deleted"); }, failed);
}
