/*
 * Fetches, writes and deletes the progress that the game service holds. A fetch lists the saved
 * games, opens the first and remembers it, and later saves go to that one. Creating a game is
 * allowed only after the service has answered in time that there is none, or after a reset. Each
 * step of a fetch has its own deadline, so `done` gets either the copy or an undefined value.
 */
#include "app/CloudCopy.h"

#include "app/Deadline.h"
#include "app/Timestamp.h"
#include "data/Amf3.h"
#include "data/DataError.h"
#include "device/Log.h"

namespace {

// Data that can't be decoded counts as no copy, so the caller needs to handle only one kind of
// absence.
Value readCopy(const Bytes& data) {
    try {
        return readAmf3(data);
    } catch (const DataError& error) {
        debugLog(error.what());
        return {};
    }
}

Bytes writeCopy(const ProgressRecord& record) {
    // The timestamp is added to a copy of the entries, and the record itself never carries it.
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
        if (!games.empty()) return open(games.front().uniqueName, done);
        // Only an empty list that came in time gets here. After an error or a timeout a copy may
        // well exist, so `save` must not create another.
        mayCreate = true;
        done({});
    };
    services.list(listed, [deadline, done](const std::string& why) {
        debugLog(why);
        if (deadline.meet()) done({});
    });
}

void CloudCopy::open(const std::string& uniqueName, Fetched done) {
    const Deadline openSavGameTO(tweens, "OPEN GAME TIMEOUT!", [done] { done({}); });
    const auto opened = [this, openSavGameTO, done](const SavedGame& game) {
        if (!openSavGameTO.meet()) return;
        androidCloudSavedGame = game;
        done(readCopy(game.data));
    };
    services.open(uniqueName, opened, [openSavGameTO, done](const std::string& why) {
        debugLog(why);
        if (openSavGameTO.meet()) done({});
    });
}

void CloudCopy::save() {
    if (androidCloudSavedGame) return androidCloudWriteAndSaveState(*androidCloudSavedGame);
    if (!mayCreate) return debugLog("The saved game has not been read, and is left as it is");
    const auto created = [this](const SavedGame& game) {
        // Remembered so that the next save writes to this game instead of creating one more.
        androidCloudSavedGame = game;
        androidCloudWriteAndSaveState(game);
    };
    services.create("Tovarin", created, debugLog);
}

void CloudCopy::reset() {
    // Set before `save` is called, which would otherwise refuse when the fetch had failed.
    mayCreate = true;
    androidCloudSavedGame ? androidCloudDeleteState(*androidCloudSavedGame) : save();
}

void CloudCopy::androidCloudWriteAndSaveState(SavedGame savedGame) {
    savedGame.description = "Tovarin saved game";
    savedGame.data = writeCopy(record);
    const auto saved = [] { debugLog("The saved game is written"); };
    services.save(savedGame, saved, debugLog);
}

void CloudCopy::androidCloudDeleteState(const SavedGame& savedGame) {
    const auto deleted = [] { debugLog("The saved game is deleted"); };
    // If the deletion fails, the old progress is overwritten with the record as it stands at that
    // moment, so the record has to be reset by then.
    services.erase(savedGame.uniqueName, deleted, [this, savedGame](const std::string& why) {
        debugLog(why);
        debugLog("Saving reset values...");
        androidCloudWriteAndSaveState(savedGame);
    });
}
