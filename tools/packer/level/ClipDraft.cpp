/*
 * Gathers the commands, labels and children of one clip and makes a finished sheet of them. Lists
 * come in through add(), and finish() then sorts the commands, cuts the clip at its stop and
 * checks the rest against its length. stop() has to run before checkSpans(), because it settles
 * that length. finish() moves the clip out, so it can be called once.
 */
#include "tools/packer/level/ClipDraft.h"

#include "tools/packer/level/ClipKey.h"

#include <algorithm>

namespace {

// These may stand only in the frame of the stop and behind it; stop() refuses them anywhere
// earlier, and in a clip without a stop.
bool endsThePlay(const Command& command) {
    return command.name == "goOn" || command.name == "end" || command.name == "setSlideOptionState";
}

} // namespace

ClipDraft::ClipDraft(std::string key, const CueList& own)
    : clip{std::move(key), own.frames}
    , source(*own.source) {}

void ClipDraft::add(const CueList& list, Entries commands) {
    for (Entry& entry : commands) entry.added = list.kind == CueList::Kind::Also;
    std::ranges::move(commands, std::back_inserter(entries));
    std::ranges::copy(list.labels, std::back_inserter(clip.labels));
    std::ranges::copy(list.children, std::back_inserter(clip.children));
    for (const CueLine& line : list.lines)
        if (clip.key == "intro" && isKey(line.other) && !playsOutFrom)
            playsOutFrom = line.shift + 1;
}

ClipSheet ClipDraft::finish() {
    // Stable, so commands of one frame keep the order in which their lists were added.
    std::ranges::stable_sort(entries, {}, &Entry::frame);
    stop();
    markRewindPoint();
    checkSpans();
    for (Entry& entry : entries) {
        // Relies on the sorting: commands of one frame are neighbours and share a cue.
        if (clip.cues.empty() || clip.cues.back().frame != entry.frame)
            clip.cues.push_back({entry.frame, {}});
        clip.cues.back().commands.push_back(std::move(entry.command));
    }
    return std::move(clip);
}

// Ends the clip with its stop. What an "also" would add behind it is left out.
void ClipDraft::stop() {
    const auto stop = std::ranges::find_if(
        entries, [](const Entry& entry) { return entry.command.name == "stop"; });
    for (const Entry& entry : std::ranges::subrange(entries.begin(), stop))
        if (endsThePlay(entry.command)) entry.source->fail("stop before " + entry.command.name);

    // A stop sets the length, whatever the list said. Without one, a clip that plays no slides
    // grows to its last command: 30 frames with a command in frame 45 become 45.
    if (stop != entries.end())
        clip.frames = stop->frame;
    else if (clip.playsSlides())
        source.fail("a stop in the last frame of " + clip.key);
    else if (!entries.empty())
        clip.frames = std::max(clip.frames, entries.back().frame);

    std::erase_if(entries, [&](const Entry& entry) {
        const bool late = entry.frame > clip.frames;
        if (late && !entry.added)
            entry.source->fail("nothing after the stop in frame " + std::to_string(clip.frames));
        return late;
    });
}

// The tape comes to rest where the intro begins to play an arrangement out, unless it says where.
void ClipDraft::markRewindPoint() {
    if (playsOutFrom && std::ranges::count(clip.labels, "rewind", &Label::name) == 0)
        clip.labels.push_back({"rewind", *playsOutFrom});
    std::ranges::stable_sort(clip.labels, {}, &Label::frame);
}

void ClipDraft::checkSpans() {
    // A child that lasts too long is shortened, but one that begins too late is an error. In a
    // clip of 40 frames, 30 to 60 becomes 30 to 40, and 50 to 60 fails.
    for (ChildSpan& child : clip.children) child.to = std::min(child.to, clip.frames);
    const auto isBeyond = [&](int frame) { return frame > clip.frames; };
    if (std::ranges::any_of(clip.labels, isBeyond, &Label::frame) ||
        std::ranges::any_of(clip.children, isBeyond, &ChildSpan::from))
        source.fail("labels and children within the " + std::to_string(clip.frames) +
                    " frames of " + clip.key);
}
