/*
 * Keeps the progress record in memory and bounds whatever comes into it, from the file, from a
 * change or from another device's copy. loadState must run first, since it sets lastLevel, against
 * which the other methods measure. The ending is held in coded form in the record and in working
 * form by the EndingStateManager: it is decoded when a record is taken over and encoded again at
 * each save.
 */
#include "app/Progress.h"

#include "app/Timestamp.h"
#include "device/Log.h"
#include "utils/EndingStateManager.h"

#include <algorithm>

namespace {

// A negative value empties a mask, and 0 leaves it as it is.
void replaceMask(std::uint32_t& mask, std::int64_t value) {
    // The comparison is made in 64 bits, so a mask may use all 32 of its bits while -1 still
    // becomes 0.
    if (value != 0) mask = std::max<std::int64_t>(0, value);
}

} // namespace

Progress::Progress(const std::filesystem::path& folder, EndingStateManager& endings)
    : file(folder)
    , endings(endings) {}

void Progress::loadState(std::uint32_t numLevels) {
    lastLevel = numLevels - 1;
    stateObject = file.read().value_or(ProgressRecord());
    // With 10 levels lastLevel is 9, so a stored level of 12 becomes 9. This comes before the
    // ending is judged by the level.
    stateObject.level = std::min(stateObject.level, lastLevel);
    stateObject.levelIntro = std::min(stateObject.levelIntro, std::int32_t(lastLevel));
    if (stateObject.level < lastLevel) stateObject.ending = 0;
    endings.decodeState(stateObject.ending);
    debugLog("loadState: the player is at level " + std::to_string(stateObject.level + 1));
}

void Progress::saveState(const ProgressChange& change) {
    const auto highest = std::int32_t(lastLevel);
    // A negative level starts again from 0. Otherwise the level never falls: at level 5, a change
    // to 3 leaves 5.
    if (change.level < 0) stateObject.level = 0;
    stateObject.level =
        std::max<std::uint32_t>(stateObject.level, std::clamp(change.level, 0, highest));
    // Follows the same rule as the level, except that its start is -1.
    if (change.levelIntro < 0) stateObject.levelIntro = -1;
    if (change.levelIntro > stateObject.levelIntro)
        stateObject.levelIntro = std::min(change.levelIntro, highest);
    if (change.end >= 0) stateObject.end = change.end;
    replaceMask(stateObject.extra, change.extra);
    replaceMask(stateObject.extraViewed, change.extraViewed);
    stateObject.ending = endings.encodeState();
    file.write(stateObject);
}

bool Progress::adopt(const Value& copy) {
    ProgressRecord other = ProgressRecord::fromObject(copy);
    other.level = std::min(other.level, lastLevel);
    other.levelIntro = std::min(other.levelIntro, std::int32_t(other.level));
    other.extraViewed = std::min(other.extraViewed, other.extra);
    if (other.level < lastLevel) other.end = other.ending = 0;

    // The new record is taken over in memory, and the endings are decoded with it, or the next
    // save would encode the old ones.
    if (isNewer(copy["timestamp"])) {
        stateObject = other;
        endings.decodeState(stateObject.ending);
        return true;
    }
    if (other.level > stateObject.level || (other.extra & ~stateObject.extra) != 0) {
        debugLog("The saved game is not newer than the record, but has more levels or extras");
        file.keepBeside(other.toObject(), "cloud");
    }
    return false;
}

bool Progress::isNewer(const Value& timestamp) const {
    if (!timestamp.truth()) return false;
    const auto stateDataModDate = file.changed();
    // Without a file date there is nothing to compare with, so a copy that has a timestamp wins.
    // One whose timestamp can't be read loses against a dated file.
    if (!stateDataModDate) return true;
    const auto saved = readTimestamp(timestamp.textOr(""));
    return saved && *saved > *stateDataModDate;
}
