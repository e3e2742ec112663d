/*
 * Writes out the clips of a level from its lists of cues. Script reads the paragraphs, then writes
 * the clips named outright and, while playThrough goes through the scene, those that its plays ask
 * for. For each key, write joins the best fitting "clip" list with every "also" that fits, sorts
 * the commands by frame and checks them against the stop. On the way, writeOut follows references
 * to other lists and fitted replaces words about slots by what they mean for that key. The lists
 * are fixed once Script is built, so pointers into them hold.
 */
#include "tools/packer/CueSheet.h"

#include "tools/packer/CueList.h"
#include "tools/packer/PlayThrough.h"
#include "tools/packer/Scene.h"
#include "tools/packer/theatre/Arrangement.h"

#include <algorithm>
#include <map>
#include <optional>

namespace {

using Clips = std::map<std::string, ClipSheet>;

// A command on its way from the text into a clip.
struct Entry {
    int frame;
    Command command;
    // The line that gets the complaint when the command turns out to be misplaced.
    const DataNode* source;
    bool own = true; // and not what an "also" adds
};

bool belongsAfterStop(const Command& command) {
    return command.name == "goOn" || command.name == "end" || command.name == "setSlideOptionState";
}

// How much the keys of the level spell out.
unsigned readNaming(const DataNode& line) {
    // The result is handed to Play::toStringStrict, so it decides how the keys in the text must be
    // written to fit.
    const std::string& word = line.word(1, "compact, play or full");
    if (word == "compact") return 0;
    if (word == "play") return Play::STRING_STRICT_MODE_PLAY;
    if (word == "full") return Play::STRING_STRICT_MODE_TOTAL;
    line.fail("compact, play or full");
}

class Script {
public:
    Script(const DataNode& file, const Scene& scene);

    // The clips that are named, and those that a player can reach by the patterns.
    Clips writeAll() const;

private:
    std::optional<ClipSheet> write(const std::string& key) const;
    const CueList* listFor(const std::string& key) const;
    std::vector<Entry> writeOut(const CueList& list, const std::string& key, int depth = 0) const;
    std::vector<Entry> takeOver(const CueLine& line, const std::string& key, int depth) const;
    Command fitted(const CueLine& line, const Command& command, const std::string& key) const;
    Command withState(const CueLine& line, const Command& command, const std::string& key) const;
    Command withSounds(const CueLine& line, Command command, const std::string& key) const;
    std::string soundOfSlot(const CueLine& line, char slot, const std::string& key) const;
    void checkPatterns(const Clips& clips) const;

    const Scene& scene;
    unsigned naming = 0;
    std::vector<std::string> slideSounds;
    std::vector<CueList> lists;
};

Script::Script(const DataNode& file, const Scene& scene)
    : scene(scene) {
    for (const DataNode& paragraph : file.children()) {
        if (paragraph.word(0) == "keys") {
            naming = readNaming(paragraph);
        } else if (paragraph.word(0) == "sounds") {
            slideSounds.assign(paragraph.tokens().begin() + 1, paragraph.tokens().end());
        } else {
            lists.emplace_back(paragraph, scene);
        }
    }
}

Clips Script::writeAll() const {
    Clips clips;
    // Named clips come first because no play need lead to them, as with the intro. Patterns have
    // no key of their own and wait for playThrough.
    for (const CueList& list : lists)
        for (const std::string& key : list.keys)
            if (list.kind == CueList::Kind::Clip && !isPattern(key))
                if (auto clip = write(key)) clips.insert_or_assign(key, std::move(*clip));

    playThrough(scene, [&](const Play& play) -> const ClipSheet* {
        const std::string key = play.toStringStrict(naming);
        // Several plays may share a key; the clip is written once. A map doesn't move its entries
        // when others are added, so the pointers given out here stay valid during the
        // play-through.
        if (const auto known = clips.find(key); known != clips.end()) return &known->second;
        auto clip = write(key);
        return clip ? &clips.emplace(key, std::move(*clip)).first->second : nullptr;
    });
    // Has to come last: only now are the clips there that a pattern may fit.
    checkPatterns(clips);
    return clips;
}

// The clip's own list and whatever is added to it, in the order of the text.
std::optional<ClipSheet> Script::write(const std::string& key) const {
    const CueList* const own = listFor(key);
    if (!own) return std::nullopt;

    ClipSheet clip{key, own->frames};
    std::vector<Entry> entries;
    for (const CueList& list : lists) {
        const bool adds = list.kind == CueList::Kind::Also && list.fit(key) > 0;
        if (&list != own && !adds) continue;
        for (Entry& entry : writeOut(list, key)) {
            entry.own = !adds;
            entries.push_back(std::move(entry));
        }
        // Labels and children come only from the clip's own list and the "also" lists, not from
        // lists that their lines take over.
        clip.labels.insert(clip.labels.end(), list.labels.begin(), list.labels.end());
        clip.children.insert(clip.children.end(), list.children.begin(), list.children.end());
    }
    // The sort must be stable: within a frame the order of the text decides, for instance whether
    // goOn comes after stop.
    std::ranges::stable_sort(entries, {}, &Entry::frame);

    const auto stop = std::ranges::find_if(
        entries, [](const Entry& entry) { return entry.command.name == "stop"; });
    // The first stop sets the length, whatever a "frames" line says. Arrangements and the intro
    // can't do without one; other clips last until their last command, or longer if "frames" says
    // so.
    if (stop != entries.end())
        clip.frames = stop->frame;
    else if (isKey(key) || key == "intro")
        own->source->fail("a stop in the last frame of " + key);
    else if (!entries.empty())
        clip.frames = std::max(clip.frames, entries.back().frame);

    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        // The order counts even within one frame: "stop, goOn" passes and "goOn, stop" doesn't.
        // Without a stop, `stop` is the end of the list, so such a command is refused wherever it
        // stands.
        if (entry < stop && belongsAfterStop(entry->command))
            entry->source->fail("stop before " + entry->command.name);
        if (entry->frame > clip.frames) {
            // An "also" may serve clips of different lengths, so what it adds after the end is
            // dropped. In the clip's own list the same is an error.
            if (!entry->own) continue;
            entry->source->fail("nothing after the stop in frame " + std::to_string(clip.frames));
        }
        if (clip.cues.empty() || clip.cues.back().frame != entry->frame)
            clip.cues.push_back({entry->frame, {}});
        clip.cues.back().commands.push_back(entry->command);
    }
    // An open stretch such as "90-" ends at mostFrames until it is cut to the clip here.
    for (ChildSpan& child : clip.children) child.to = std::min(child.to, clip.frames);
    const auto isBeyond = [&](int frame) { return frame > clip.frames; };
    if (std::ranges::any_of(clip.labels, isBeyond, &Label::frame) ||
        std::ranges::any_of(clip.children, isBeyond, &ChildSpan::from))
        own->source->fail("labels and children within the " + std::to_string(clip.frames) +
                          " frames of " + key);
    return clip;
}

const CueList* Script::listFor(const std::string& key) const {
    const CueList* best = nullptr;
    const CueList* rival = nullptr;
    for (const CueList& list : lists) {
        if (list.kind != CueList::Kind::Clip || list.fit(key) == 0) continue;
        const std::size_t lead = best ? best->fit(key) : 0;
        // A tie counts only if nothing better follows. Fits of 4, 4 and 7 clear the rival at the
        // 7, while 7, 4 and 4 never set one, and 4 and 4 alone are refused, as the choice would be
        // arbitrary.
        if (list.fit(key) == lead) rival = &list;
        if (list.fit(key) <= lead) continue;
        best = &list;
        rival = nullptr;
    }
    if (rival) rival->source->fail("a pattern that doesn't fit " + key + " just as another does");
    return best;
}

std::vector<Entry> Script::writeOut(const CueList& list, const std::string& key, int depth) const {
    std::vector<Entry> entries;
    for (const CueLine& line : list.lines) {
        for (const Command& command : line.commands)
            entries.push_back({line.frame, fitted(line, command, key), line.source});
        if (line.frame > 0) continue;
        for (Entry& entry : takeOver(line, key, depth)) {
            // The stretch is measured in the other list's frames, before the shift. With "80- +3",
            // frame 79 is left out and frame 80 becomes 83.
            if (!line.stretch.holds(entry.frame)) continue;
            entry.frame += line.shift;
            if (entry.frame < 1) line.source->fail("a shift that leaves every frame above 0");
            entries.push_back(std::move(entry));
        }
    }
    return entries;
}

std::vector<Entry> Script::takeOver(const CueLine& line, const std::string& key, int depth) const {
    // The depth grows with each list taken over, so a circle ends here instead of using up the
    // stack.
    if (depth > 20) line.source->fail("lists that don't take over each other in a circle");
    for (const CueList& list : lists)
        if (list.isRun(line.other, key)) return writeOut(list, key, depth + 1);

    // An arrangement has its own "also" and takes over only the list. Any other clip, such as the
    // intro, plays the arrangement out as it is.
    const CueList* const list = isKey(line.other) ? listFor(line.other) : nullptr;
    if (!list) line.source->fail("a frame, or the name of a run or of an arrangement's clip");
    if (isKey(key)) return writeOut(*list, key, depth + 1);
    // This starts again at depth 0 but can't go round in a circle: the new key is an
    // arrangement's, and for those the line above returns first. The clip is there because listFor
    // has just found its list.
    const auto clip = write(line.other);
    std::vector<Entry> entries;
    for (const Cue& cue : clip->cues)
        for (const Command& command : cue.commands)
            entries.push_back({cue.frame, command, line.source});
    return entries;
}

// Some commands speak of slots; what they mean depends on the arrangement.
Command Script::fitted(const CueLine& line, const Command& command, const std::string& key) const {
    // The result of raiseState is a setSlideOptionState, so write later insists that it, too,
    // comes after the stop.
    return command.name == "raiseState" ? withState(line, command, key)
                                        : withSounds(line, command, key);
}

// Whatever the slot shows goes on by some states.
Command Script::withState(const CueLine& line, const Command& command,
                          const std::string& key) const {
    const double slot = command.arguments[0].number();
    const Arrangement arrangement(scene, key);
    if (slot < 1 || slot > arrangement.slots.size()) line.source->fail("a slot of the level");
    const auto& [slide, option, state] = arrangement.slots[std::size_t(slot) - 1];
    // The arrangement counts states from 0 and the command from 1. A slot showing state 0, raised
    // by 1, goes to state 2.
    const double next = state + 1 + command.arguments[1].number();
    if (next < 1 || next > scene.slides[slide].options[option].states.size())
        line.source->fail("a state that the options have in " + key);
    return {"setSlideOptionState", {int(slide + 1), int(option + 1), int(next)}};
}

// Puts in what the slides of the arrangement sound like.
Command Script::withSounds(const CueLine& line, Command command, const std::string& key) const {
    // The command is a copy, so the list keeps its "slot" words for the next arrangement.
    for (Value& argument : command.arguments) {
        const std::string* const word = argument.text();
        if (word && word->size() == 5 && word->starts_with("slot"))
            argument = soundOfSlot(line, word->back(), key);
    }
    return command;
}

// A key ends with a part for each slot, and each part begins with the number of a slide.
std::string Script::soundOfSlot(const CueLine& line, char slot, const std::string& key) const {
    // Takes the first character of each part, so "12_23" gives "12". Only as many as the scene has
    // slides are kept, counted from the end: with two slides, "5_12_23" gives "512" and then "12".
    std::string slides;
    for (std::size_t at = 0; at < key.size(); ++at)
        if (at == 0 || key[at - 1] == '_') slides += key[at];
    slides.erase(0, slides.size() - std::min(slides.size(), scene.slides.size()));

    const std::size_t place = slot - '1';
    // For "slot2" in "12_23", place is 1 and the slide's digit is 2, so the second sound is taken.
    // A digit 0 wraps round to a huge number, and a slot beyond the key gets the number of sounds;
    // both fail the test below.
    const std::size_t slide = place < slides.size() ? slides[place] - '1' : slideSounds.size();
    if (slide >= slideSounds.size()) line.source->fail("a slot whose slide has a sound");
    return slideSounds[slide];
}

void Script::checkPatterns(const Clips& clips) const {
    for (const CueList& list : lists) {
        // A run's first key is a name and not a clip, so runs are left out.
        if (list.kind == CueList::Kind::Run) continue;
        for (const std::string& word : list.keys)
            if (std::ranges::none_of(clips,
                                     [&](const auto& clip) { return fits(word, clip.first); }))
                list.source->fail("a clip that " + word + " fits");
    }
}

} // namespace

bool ClipSheet::isOutcome() const {
    return isKey(key);
}

std::string ClipSheet::className(const std::string& codename) const {
    // Outcomes and the intro have the same keys in every level, so the codename goes into their
    // class names. Other keys are class names already.
    return isOutcome() || key == "intro" ? "Anm_" + codename + "_" + key : key;
}

std::vector<ClipSheet> readCues(const DataNode& file, const Scene& scene) {
    std::vector<ClipSheet> clips;
    // The map yields the clips sorted by key. They hold no pointers into the Script, which may be
    // gone by the time the loop runs.
    for (auto& [key, clip] : Script(file, scene).writeAll()) clips.push_back(std::move(clip));
    return clips;
}
