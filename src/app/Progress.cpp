#include "app/Progress.h"

#include "app/Timestamp.h"
#include "utils/EndingStateManager.h"

#include <algorithm>

namespace {

// A negative value empties a mask, and 0 leaves it as it is.
void replaceMask(std::uint32_t& mask, std::int32_t value) {
    if (value != 0) mask = std::max(0, value);
}

} // namespace

Progress::Progress(const std::filesystem::path& folder, EndingStateManager& endings)
    : file(folder)
    , endings(endings) {}

void Progress::load(std::uint32_t numLevels) {
    lastLevel = numLevels - 1;
    state = file.read().value_or(ProgressRecord());
    state.level = std::min(state.level, lastLevel);
    state.levelIntro = std::min(state.levelIntro, std::int32_t(lastLevel));
    if (state.level < lastLevel) state.ending = 0;
    endings.decodeState(state.ending);
}

void Progress::save(const ProgressChange& change) {
    const auto highest = std::int32_t(lastLevel);
    if (change.level < 0) state.level = 0;
    state.level = std::max<std::uint32_t>(state.level, std::clamp(change.level, 0, highest));
    if (change.levelIntro < 0) state.levelIntro = -1;
    if (change.levelIntro > state.levelIntro)
        state.levelIntro = std::min(change.levelIntro, highest);
    if (change.end >= 0) state.end = change.end;
    replaceMask(state.extra, change.extra);
    replaceMask(state.extraViewed, change.extraViewed);
    state.ending = endings.encodeState();
    file.write(state);
}

bool Progress::adopt(const Value& copy) {
    const Value& timestamp = copy["timestamp"];
    if (!timestamp.truth()) return false;
    if (const auto changed = file.changed()) {
        const auto saved = readTimestamp(timestamp.text() ? *timestamp.text() : "");
        if (!saved || *saved <= *changed) return false;
    }

    state = ProgressRecord::fromObject(copy);
    state.level = std::min(state.level, lastLevel);
    state.levelIntro = std::min(state.levelIntro, std::int32_t(state.level));
    state.extraViewed = std::min(state.extraViewed, state.extra);
    if (state.level < lastLevel) state.end = state.ending = 0;
    endings.decodeState(state.ending);
    return true;
}
