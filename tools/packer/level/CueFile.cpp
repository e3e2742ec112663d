/*
 * Turns a cue file into the sheets of all clips that it names or that a play can reach. The
 * constructor sorts the paragraphs into settings and lists. writeAll() writes the clips named
 * outright, then those whose keys come up in playThrough(). Each is drafted from the list that
 * fits it best and every fitting "also", and what a line takes over is written out by recursion.
 * Words for slots are replaced on the way, by the arrangement that the clip's key names.
 */
#include "tools/packer/level/CueFile.h"

#include "data/DataError.h"
#include "tools/packer/level/Arrangement.h"
#include "tools/packer/level/ClipDraft.h"
#include "tools/packer/level/ClipKey.h"
#include "tools/packer/level/PlayThrough.h"

#include <algorithm>
#include <map>
#include <optional>

namespace {

using Clips = std::map<std::string, ClipSheet>;

using Entries = ClipDraft::Entries;

class CueFile {
public:
    CueFile(const DataNode& file, const Scene& scene);

    // The clips that are named, and those that a player can reach by the patterns.
    Clips writeAll() const;

private:
    std::optional<ClipSheet> write(const std::string& key) const;
    const CueList* listFor(const std::string& key) const;
    Entries writeOut(const CueList& list, const std::string& key, int depth = 0) const;
    Entries takeOver(const CueLine& line, const std::string& key, int depth) const;

    Command fitted(Command command, const std::string& key, const DataNode& line) const;
    Command raised(const Command& command, const std::string& key, const DataNode& line) const;
    Arrangement::Choice inSlot(double slot, const std::string& key, const DataNode& line) const;

    Arrangement arrangementOf(const std::string& key, const DataNode& line) const;
    void checkPatterns(const Clips& clips) const;

    const Scene& scene;
    unsigned naming = 0; // how much the keys spell out
    // One for each slide, in the order of the slides; "slot1" and the like in a command are
    // replaced by them.
    std::vector<std::string> slideSounds;
    std::vector<CueList> lists;
};

unsigned readNaming(const DataNode& line) {
    const std::string& word = line.word(1, "play or full");
    if (word == "play") return Play::STRING_STRICT_MODE_PLAY;
    if (word == "full") return Play::STRING_STRICT_MODE_TOTAL;
    line.fail("play or full");
}

CueFile::CueFile(const DataNode& file, const Scene& scene)
    : scene(scene) {
    // The first word tells what a paragraph is, and any but these two begins a list. The lists
    // stay in the order of the text, on which write() depends.
    for (const DataNode& paragraph : file.children()) {
        if (paragraph.word(0) == "keys")
            naming = readNaming(paragraph);
        else if (paragraph.word(0) == "sounds")
            slideSounds.assign(paragraph.tokens().begin() + 1, paragraph.tokens().end());
        else
            lists.emplace_back(paragraph, scene);
    }
}

Clips CueFile::writeAll() const {
    Clips clips;
    for (const CueList& list : lists)
        for (const std::string& key : list.keys) {
            // A pattern names no single clip. Its clips are written below, for the keys that come
            // up in a play.
            if (list.kind != CueList::Kind::Clip || isPattern(key)) continue;
            // Called only for its check, so that a mistyped key is reported at its own line.
            if (isKey(key)) arrangementOf(key, *list.source); // or fails
            if (auto clip = write(key)) clips.insert_or_assign(key, std::move(*clip));
        }

    // A clip is written when its key first comes up and reused after that. The pointers given out
    // stay good while more clips are added, because a map doesn't move its elements. A key that no
    // list fits gives a null pointer.
    playThrough(scene, [&](const Play& play) -> const ClipSheet* {
        const std::string key = play.toStringStrict(naming);
        if (const auto known = clips.find(key); known != clips.end()) return &known->second;
        auto clip = write(key);
        return clip ? &clips.emplace(key, std::move(*clip)).first->second : nullptr;
    });
    // Has to wait until both passes have filled the map, since a pattern may fit only clips of the
    // second.
    checkPatterns(clips);
    return clips;
}

// The clip's own list and whatever is added to it, in the order of the text.
std::optional<ClipSheet> CueFile::write(const std::string& key) const {
    const CueList* const own = listFor(key);
    if (!own) return std::nullopt;
    ClipDraft draft(key, *own);
    // The own list takes its turn among the others instead of going first, because the draft keeps
    // this order for commands of the same frame.
    for (const CueList& list : lists)
        if (&list == own || (list.kind == CueList::Kind::Also && list.closeness(key) > 0))
            draft.add(list, writeOut(list, key));
    return draft.finish();
}

// The list whose key spells out most of this one.
const CueList* CueFile::listFor(const std::string& key) const {
    const CueList* best = nullptr;
    const CueList* rival = nullptr;
    std::size_t lead = 0;
    for (const CueList& list : lists) {
        const std::size_t closeness = list.kind == CueList::Kind::Clip ? list.closeness(key) : 0;
        if (closeness == 0 || closeness < lead) continue;
        (closeness == lead ? rival : best) = &list;
        if (closeness > lead) rival = nullptr;
        lead = closeness;
    }
    if (rival) rival->source->fail("a pattern that doesn't fit " + key + " just as another does");
    return best;
}

// Gives the commands of a list as the clip of this key has them, not yet sorted by frame. Slots
// are looked up for that clip, even in a list that it takes over from another.
Entries CueFile::writeOut(const CueList& list, const std::string& key, int depth) const {
    Entries entries;
    for (const CueLine& line : list.lines) {
        for (const Command& command : line.commands)
            entries.push_back({line.frame, fitted(command, key, *line.source), line.source});
        if (line.other.empty()) continue;
        for (ClipDraft::Entry& entry : takeOver(line, key, depth)) {
            // The stretch is measured in the frames of the other list, so it is tested before the
            // shift. With a shift of -12, a command in frame 10 would land on -2 and fail, unless
            // the stretch leaves it out.
            if (!line.stretch.holds(entry.frame)) continue;
            entry.frame += line.shift;
            if (entry.frame < 1) line.source->fail("a shift that leaves every frame above 0");
            entries.push_back(std::move(entry));
        }
    }
    return entries;
}

Entries CueFile::takeOver(const CueLine& line, const std::string& key, int depth) const {
    // Two lists that take over each other would go on without end; the depth puts a limit to it.
    if (depth > 20) line.source->fail("lists that don't take over each other in a circle");
    for (const CueList& list : lists)
        if (list.isRun(line.other, key)) return writeOut(list, key, depth + 1);

    // An arrangement has its own "also" and takes over only the list. Any other clip, such as the
    // intro, plays the arrangement out as it is.
    const CueList* const list = isKey(line.other) ? listFor(line.other) : nullptr;
    if (!list) line.source->fail("a frame, or the name of a run or of an arrangement's clip");
    if (isKey(key)) return writeOut(*list, key, depth + 1);
    Entries entries;
    // This gives the finished clip, with its "also" added and cut at its stop. It can't be empty,
    // since listFor() has just found its list. The depth begins again at 0, but the key is now an
    // arrangement's, so this branch isn't reached again from within.
    const auto clip = write(line.other);
    for (const Cue& cue : clip->cues)
        for (const Command& command : cue.commands)
            entries.push_back({cue.frame, command, line.source});
    return entries;
}

// Some commands speak of a slot. What they do depends on what the player has put there.
Command CueFile::fitted(Command command, const std::string& key, const DataNode& line) const {
    if (command.name == "raiseState") return raised(command, key, line);
    for (Value& argument : command.arguments) {
        const std::string* const word = argument.text();
        // The last character is the slot: in "23_12", "slot1" holds slide 2 and becomes the second
        // sound. Without such a word no arrangement is asked for, so the line can serve a clip of
        // any kind.
        if (!word || word->size() != 5 || !word->starts_with("slot")) continue;
        const std::size_t slide = inSlot(word->back() - '0', key, line).slide;
        if (slide >= slideSounds.size()) line.fail("a slot whose slide has a sound");
        argument = slideSounds[slide];
    }
    return command;
}

// Whatever the slot shows goes on by some states.
Command CueFile::raised(const Command& command, const std::string& key,
                        const DataNode& line) const {
    const auto [slide, option, state] = inSlot(command.arguments[0].number(), key, line);
    // The state counts from 0 and the command from 1, hence the 1 added. In "12_23", raising slot
    // 1 by 1 goes from state 0 to 0 + 1 + 1 = 2 and gives setSlideOptionState 1 2 2, if the option
    // has two states or more.
    const double next = state + 1 + command.arguments[1].number();
    if (next < 1 || next > scene.slides[slide].options[option].states.size())
        line.fail("a state that the options have in " + key);
    return {"setSlideOptionState", {int(slide + 1), int(option + 1), int(next)}};
}

Arrangement::Choice CueFile::inSlot(double slot, const std::string& key,
                                    const DataNode& line) const {
    const Arrangement arrangement = arrangementOf(key, line);
    // Slots count from 1 in the text; the check comes first because the index below is used
    // unchecked.
    if (slot < 1 || slot > arrangement.slots.size()) line.fail("a slot of the level");
    return arrangement.slots[std::size_t(slot) - 1];
}

Arrangement CueFile::arrangementOf(const std::string& key, const DataNode& line) const {
    try {
        return Arrangement(scene, key);
    } catch (const DataError&) {
        // The key alone wouldn't tell where the mistake is, so the error is given again as one of
        // this line.
        line.fail("an arrangement of the level's slides instead of " + key);
    }
}

void CueFile::checkPatterns(const Clips& clips) const {
    for (const CueList& list : lists) {
        // A run is named by the lines that take it over and not by the key of a clip.
        if (list.kind == CueList::Kind::Run) continue;
        for (const std::string& word : list.keys)
            if (std::ranges::none_of(clips,
                                     [&](const auto& clip) { return fits(word, clip.first); }))
                list.source->fail("a clip that " + word + " fits");
    }
}

} // namespace

std::vector<ClipSheet> readCues(const DataNode& file, const Scene& scene) {
    std::vector<ClipSheet> clips;
    // The map is returned by value and lives as long as the loop, though the CueFile is gone by
    // then. The clips come out sorted by key, not in the order of the text.
    for (auto& [key, clip] : CueFile(file, scene).writeAll()) clips.push_back(std::move(clip));
    return clips;
}
