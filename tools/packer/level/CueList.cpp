/*
 * Turns one paragraph into a CueList. The constructor splits the first line into its kind, keys
 * and exceptions and hands each child line to `read`, which keeps it as a length, a label, a
 * child, footsteps, a takeover or a cue with commands. Takeovers aren't followed here: they stay a
 * name, a stretch and a shift. The list and its lines point into the DataNode tree, which must
 * outlive them. Afterwards `closeness` and `isRun` match the keys against the key of a clip.
 */
#include "tools/packer/level/CueList.h"

#include "tools/packer/level/ClipKey.h"
#include "tools/packer/level/CueCommands.h"

#include <algorithm>

namespace {

int readFrame(const DataNode& line, std::size_t index) {
    return readWhole(line, index, 1, mostFrames, "a frame, counted from 1");
}

Stretch readFrames(const DataNode& line, std::size_t index) {
    return readStretch(line, index, mostFrames, "frames such as 7-90 or 7-");
}

// "+43" and "-7" move frames, "7-90" and "7-" choose some.
bool isShift(std::string_view word) {
    return word.starts_with('+') || word.starts_with('-');
}

// A plain "7" is no stretch because it has no dash, and "-7" is none because isShift claims it
// first.
bool isStretch(std::string_view word) {
    return !isShift(word) && word.find('-') != word.npos &&
           word.find_first_not_of("0123456789-") == word.npos;
}

// A line takes over another list when nothing but a stretch and a shift follows the first word.
bool takesOver(const DataNode& line) {
    // With a single word there is nothing to test and all_of gives true, so a lone name takes over
    // the whole list: its stretch stays 1 to mostFrames and its shift 0.
    return std::all_of(line.tokens().begin() + 1, line.tokens().end(),
                       [](const std::string& word) { return isShift(word) || isStretch(word); });
}

CueLine readTakeover(const DataNode& line) {
    // `frame` stays 0, which readFrame never gives to a cue, and so a takeover can be told from a
    // cue.
    CueLine read{.source = &line, .other = line.word(0)};
    for (std::size_t next = 1; line.has(next); ++next) {
        if (isShift(line.word(next)))
            read.shift =
                readWhole(line, next, -mostFrames, mostFrames, "a number of frames, such as +43");
        else
            read.stretch = readFrames(line, next);
    }
    return read;
}

// A command for every slide and option that "*" stands for.
std::vector<Command> forEachOption(const DataNode& line, const Command& command,
                                   const Scene& scene) {
    // A text such as "*" matches any number, so "*" and 3 mean option 3 of each slide that has
    // one. Slides with fewer options are passed over.
    const auto isMeant = [&](std::size_t argument, std::size_t number) {
        const Value& value = command.arguments[argument];
        return value.text() || value.number() == static_cast<double>(number);
    };
    const Value& state = command.arguments[2];
    std::vector<Command> commands;
    for (std::size_t slide = 1; slide <= scene.slides.size(); ++slide) {
        const auto& options = scene.slides[slide - 1].options;
        for (std::size_t option = 1; option <= options.size(); ++option) {
            if (!isMeant(0, slide) || !isMeant(1, option)) continue;
            // The state is checked against each option that is meant, so with "*" a single option
            // that has too few states fails the whole line.
            if (state.number() < 1 || state.number() > double(options[option - 1].states.size()))
                line.fail("a state that option " + std::to_string(option) + " of slide " +
                          std::to_string(slide) + " has");
            commands.push_back({command.name, {int(slide), int(option), state}});
        }
    }
    if (commands.empty()) line.fail("a slide and an option that the scene has");
    return commands;
}

CueLine readCue(const DataNode& line, const Scene& scene) {
    CueLine read{.source = &line, .frame = readFrame(line, 0)};
    for (const Command& command : readCommands(line)) {
        if (command.name == "setSlideOptionState")
            std::ranges::move(forEachOption(line, command, scene),
                              std::back_inserter(read.commands));
        else
            read.commands.push_back(command);
    }
    return read;
}

// "steps 3 1 +5 2" are heroStepNormal3, 1 and 2, the last after 5 frames instead of at the pace at
// which the hero walks. "steps stepSnow every 6 3 1" are others' steps, at another pace.
std::vector<CueLine> readSteps(const DataNode& line) {
    constexpr auto expected = "the numbers of footsteps, such as 3 1 +5 2";
    std::string foot = "heroStepNormal";
    int pace = 8;
    // Word 0 is the frame and word 1 is "steps", so the name, the pace or the first number starts
    // at word 2.
    std::size_t next = 2;
    if (line.has(next) && !line.isNumber(next) && line.word(next) != "every")
        foot = line.word(next++);
    if (line.has(next) && line.word(next) == "every") {
        pace = readWhole(line, next + 1, 1, mostFrames, "the frames between two steps");
        next += 2;
    }

    std::vector<CueLine> steps;
    int frame = readFrame(line, 0);
    // "10 steps 3 1 +5 2" gives the frames 10, 18 and 23: the first step stands at the line's own
    // frame, the second adds the pace of 8, the third adds 5 in its place. A shift is looked for
    // only after the first step.
    do {
        const bool first = steps.empty(), early = !first && isShift(line.word(next));
        if (!first) frame += early ? readWhole(line, next++, 1, mostFrames, expected) : pace;
        const int number = readWhole(line, next++, 1, mostFrames, expected);
        steps.push_back({&line, frame, {{"playFX", {foot + std::to_string(number)}}}});
    } while (line.has(next));
    return steps;
}

CueList::Kind readKind(const DataNode& paragraph) {
    const std::string& word = paragraph.word(0);
    if (word == "run") return CueList::Kind::Run;
    if (word == "clip") return CueList::Kind::Clip;
    if (word == "also") return CueList::Kind::Also;
    // This relies on `fail` not returning, as there is no Kind left to give back.
    paragraph.fail("run, clip or also");
}

} // namespace

CueList::CueList(const DataNode& paragraph, const Scene& scene)
    : source(&paragraph)
    , kind(readKind(paragraph)) {
    const auto& words = paragraph.tokens();
    const auto except = std::find(words.begin() + 1, words.end(), "except");
    // Without "except" the search ends at the end of the words, and all words after the first
    // become keys.
    keys.assign(words.begin() + 1, except);
    if (except != words.end()) exceptions.assign(except + 1, words.end());
    if (keys.empty()) paragraph.fail("a name");

    for (const DataNode& line : paragraph.children()) {
        if (!line.children().empty()) line.children().front().fail("no deeper line");
        read(line, scene);
    }
}

void CueList::read(const DataNode& line, const Scene& scene) {
    // The fixed words are tested before takesOver, so a list called "frames", "label" or "child"
    // can't be taken over by its name.
    const std::string& word = line.word(0);
    if (word == "frames") {
        frames = readFrame(line, 1);
    } else if (word == "label") {
        labels.push_back({line.word(1, "the label's name"), readFrame(line, 2)});
    } else if (word == "child") {
        const Stretch stretch = line.has(2) ? readFrames(line, 2) : Stretch{};
        children.push_back({line.word(1, "the child's name"), stretch.from, stretch.to});
    } else if (line.has(1) && line.word(1) == "steps") {
        std::ranges::move(readSteps(line), std::back_inserter(lines));
    } else if (takesOver(line)) {
        lines.push_back(readTakeover(line));
    } else {
        lines.push_back(readCue(line, scene));
        // Only lines with commands must have rising frames, and two of them can't share one.
        // Footsteps and takeovers neither pass this check nor move `latest`, so `lines` keeps the
        // order of the text, which needn't be the order of frames.
        if (lines.back().frame <= latest) line.fail("a frame after " + std::to_string(latest));
        latest = lines.back().frame;
    }
}

std::size_t CueList::closeness(const std::string& key) const {
    const auto means = [&](const std::string& word) { return fits(word, key); };
    // One fitting exception outweighs all keys, however closely they match.
    if (std::ranges::any_of(exceptions, means)) return 0;
    std::size_t closest = 0;
    for (const std::string& word : keys) closest = std::max(closest, ::closeness(word, key));
    return closest;
}

bool CueList::isRun(const std::string& name, const std::string& key) const {
    if (kind != Kind::Run || keys.front() != name) return false;
    // The first key is the run's name and the others are patterns, one of which must fit; a run
    // with only a name belongs to any clip. The call of front() relies on the constructor refusing
    // a paragraph without keys.
    return keys.size() == 1 || std::any_of(keys.begin() + 1, keys.end(),
                                           [&](const auto& word) { return fits(word, key); });
}
