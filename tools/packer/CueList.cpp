/*
 * Reads one paragraph of the cues text into a CueList and tells which clips it speaks for. The
 * constructor splits the first line into keys and exceptions and picks a reader for each line
 * below by its first or second word. A line that takes over another list stays a mere reference
 * here, with a name, a stretch and a shift, to be resolved once the clip's key is known. For that,
 * fit and isRun compare keys through fits. Lists and lines keep pointers to their nodes, so the
 * parsed text has to outlive them.
 */
#include "tools/packer/CueList.h"

#include "tools/packer/CueCommands.h"
#include "tools/packer/Scene.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fnmatch.h>

namespace {

int readWhole(const DataNode& line, std::size_t index, int least, const char* expected) {
    const double number = line.number(index, expected);
    // The upper bound also keeps the conversion to int, and later sums with a shift, within range.
    if (number < least || number > mostFrames || number != std::floor(number)) line.fail(expected);
    return static_cast<int>(number);
}

int readFrame(const DataNode& line, std::size_t index) {
    return readWhole(line, index, 1, "a frame, counted from 1");
}

// "+43" and "-7" move frames, "7-90" and "7-" choose some.
bool isShift(std::string_view word) {
    return word.starts_with('+') || word.starts_with('-');
}

bool isStretch(std::string_view word) {
    return !isShift(word) && word.find('-') != word.npos &&
           word.find_first_not_of("0123456789-") == word.npos;
}

Stretch readStretch(const DataNode& line, std::size_t index) {
    const std::string& word = line.word(index);
    const char* const end = word.data() + word.size();
    Stretch stretch;
    // Without digits from_chars leaves its target alone, so "7-" keeps the default end,
    // mostFrames. A plain "7" is used up before any dash and is refused, as is "90-7", which would
    // hold no frame.
    const char* dash = std::from_chars(word.data(), end, stretch.from).ptr;
    const char* rest = dash == end ? dash : std::from_chars(dash + 1, end, stretch.to).ptr;
    if (dash == end || rest != end || stretch.from < 1 || stretch.to < stretch.from)
        line.fail("frames such as 7-90 or 7-");
    return stretch;
}

// A line takes over another list when nothing but a stretch and a shift follows the first word.
bool takesOver(const DataNode& line) {
    // With no further words this holds too, so "axe" alone takes over the whole list.
    return std::all_of(line.tokens().begin() + 1, line.tokens().end(),
                       [](const std::string& word) { return isShift(word) || isStretch(word); });
}

// A command for every slide and option that "*" stands for.
std::vector<Command> forEachOption(const DataNode& line, const Command& command,
                                   const Scene& scene) {
    // An argument that is text stands for "*" and means every number; any other has to equal the
    // number, counted from 1.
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
            // Each option that is meant needs the state: "* * 2" is refused as soon as one option
            // has a single state.
            if (state.number() < 1 || state.number() > double(options[option - 1].states.size()))
                line.fail("a state that option " + std::to_string(option) + " of slide " +
                          std::to_string(slide) + " has");
            commands.push_back({command.name, {int(slide), int(option), state}});
        }
    }
    if (commands.empty()) line.fail("a slide and an option that the scene has");
    return commands;
}

CueLine readLine(const DataNode& line, const Scene& scene) {
    CueLine read{&line};
    if (!takesOver(line)) {
        read.frame = readFrame(line, 0);
        for (const Command& command : readCommands(line)) {
            if (command.name == "setSlideOptionState")
                std::ranges::copy(forEachOption(line, command, scene),
                                  std::back_inserter(read.commands));
            else
                read.commands.push_back(command);
        }
        return read;
    }
    // The frame stays 0 here. readFrame accepts nothing below 1, so 0 is a sure mark of a line
    // that takes over another list.
    read.other = line.word(0);
    for (std::size_t next = 1; line.has(next); ++next) {
        if (isShift(line.word(next)))
            read.shift = readWhole(line, next, -mostFrames, "a number of frames, such as +43");
        else
            read.stretch = readStretch(line, next);
    }
    return read;
}

// "steps 3 1 +5 2" are heroStepNormal3, 1 and 2, the last after 5 frames instead of at the pace at
// which the hero walks. "steps stepSnow every 6 3 1" are others' steps, at another pace.
std::vector<CueLine> readSteps(const DataNode& line) {
    constexpr auto expected = "the numbers of footsteps, such as 3 1 +5 2";
    const auto isName = [](const std::string& word) {
        return word.find_first_of("+-0123456789") != 0;
    };
    // Words 0 and 1 are the frame and "steps" itself.
    std::size_t next = 2;
    std::string foot = "heroStepNormal";
    if (line.has(next) && isName(line.word(next)) && line.word(next) != "every")
        foot = line.word(next++);
    int pace = 8;
    if (line.has(next) && line.word(next) == "every") {
        pace = readWhole(line, next + 1, 1, "the frames between two steps");
        next += 2;
    }

    std::vector<CueLine> steps;
    int frame = readFrame(line, 0);
    // The first step falls on the line's own frame, and each later one adds the pace or its own
    // "+" number. "7 steps 3 1 +5 2" gives step 3 in frame 7, step 1 in frame 15 and step 2 in
    // frame 20. The loop runs before it tests, so a line without any step number is not passed
    // over silently.
    do {
        if (!steps.empty()) {
            const bool early = isShift(line.word(next));
            frame += early ? readWhole(line, next++, 1, expected) : pace;
        }
        const std::string step = std::to_string(readWhole(line, next++, 1, expected));
        steps.push_back({&line, frame, {{"playFX", {foot + step}}}, {}, {}, 0});
    } while (line.has(next));
    return steps;
}

CueList::Kind readKind(const DataNode& paragraph) {
    const std::string& word = paragraph.word(0);
    if (word == "run") return CueList::Kind::Run;
    if (word == "clip") return CueList::Kind::Clip;
    if (word == "also") return CueList::Kind::Also;
    paragraph.fail("run, clip or also");
}

// How many characters of a key the pattern leaves no choice about.
std::size_t spelledOut(std::string_view pattern) {
    bool free = false;
    std::size_t count = 0;
    for (const char letter : pattern) {
        // A bracket opens before the count and closes after it, so neither the brackets nor what
        // they hold is counted: "1[13]_2?" gives 3, for "1", "_" and "2".
        if (letter == '[') free = true;
        if (!free && letter != '*' && letter != '?') ++count;
        if (letter == ']') free = false;
    }
    return count;
}

} // namespace

bool isKey(std::string_view word) {
    return !word.empty() && std::string_view("0123456789*?[").find(word.front()) != word.npos;
}

bool isPattern(std::string_view word) {
    return word.find_first_of("*?[") != word.npos;
}

bool fits(const std::string& word, const std::string& key) {
    // Keeps patterns to arrangements. Without this test "*" would fit "intro" and the names of
    // classes as well.
    if (isKey(word) != isKey(key)) return false;
    return word == key || fnmatch(word.c_str(), key.c_str(), 0) == 0;
}

CueList::CueList(const DataNode& paragraph, const Scene& scene)
    : source(&paragraph)
    , kind(readKind(paragraph)) {
    const auto& words = paragraph.tokens();
    // Words before "except" are keys, those after it exceptions. At least one key must remain,
    // since isRun looks at the first without asking.
    const auto except = std::find(words.begin() + 1, words.end(), "except");
    keys.assign(words.begin() + 1, except);
    if (except != words.end()) exceptions.assign(except + 1, words.end());
    if (keys.empty()) paragraph.fail("a name");

    int frame = 0;
    for (const DataNode& line : paragraph.children()) {
        if (!line.children().empty()) line.children().front().fail("no deeper line");
        if (line.word(0) == "frames") {
            frames = readFrame(line, 1);
        } else if (line.word(0) == "label") {
            labels.push_back({line.word(1, "the label's name"), readFrame(line, 2)});
        } else if (line.word(0) == "child") {
            const Stretch stretch = line.has(2) ? readStretch(line, 2) : Stretch{};
            children.push_back({line.word(1, "the child's name"), stretch.from, stretch.to});
        } else if (line.has(1) && line.word(1) == "steps") {
            // Steps take no part in the check of rising frames below, so they may run alongside
            // the lines that follow. The clip's commands are sorted by frame when it is written.
            std::ranges::move(readSteps(line), std::back_inserter(lines));
        } else {
            lines.push_back(readLine(line, scene));
            // A line that takes over has no frame of its own and may stand anywhere. The others
            // must rise strictly, so commands for the same frame belong on one line.
            if (lines.back().frame == 0) continue;
            if (lines.back().frame <= frame) line.fail("a frame after " + std::to_string(frame));
            frame = lines.back().frame;
        }
    }
}

std::size_t CueList::fit(const std::string& key) const {
    const auto meant = [&](const std::string& word) { return fits(word, key); };
    if (std::ranges::any_of(exceptions, meant)) return 0;
    std::size_t best = 0;
    // The added 1 lets even "*" count as a fit, and the added 2 puts an exact word above patterns.
    // For the key "12_23", "*" gives 1, "12_*" gives 4, "12_2?" gives 5 and "12_23" itself gives
    // 7.
    for (const std::string& word : keys)
        if (meant(word))
            best = std::max(best, isPattern(word) ? 1 + spelledOut(word) : 2 + word.size());
    return best;
}

bool CueList::isRun(const std::string& name, const std::string& key) const {
    // A run's first key is its name; any further ones limit it to the arrangements they fit.
    if (kind != Kind::Run || keys.front() != name) return false;
    return keys.size() == 1 || std::any_of(keys.begin() + 1, keys.end(),
                                           [&](const auto& word) { return fits(word, key); });
}
