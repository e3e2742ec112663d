/*
 * Builds a Scene from its text. Scene::read sends each line by its first word to a reader:
 * pictures become Props, `state` lines fill lists of Props, and slides gather their options
 * through OptionText. Stage directions are kept as unread lines. The slides get their places only
 * after the last line, when their number and the margins are known.
 */
#include "tools/packer/level/Scene.h"

#include "tools/packer/Stage.h"
#include "tools/packer/level/Numbers.h"

#include <cmath>

namespace {

using Props = std::vector<Prop>;

// SYMBOL X Y, and then any of: scale S, turn DEGREES, turning DEGREES, flip, show LABEL, as NAME.
Prop readProp(const DataNode& line, std::size_t first = 0) {
    // `first` is the index of the symbol: 0 on a line of its own, 1 behind a word such as
    // "backdrop".
    Prop prop;
    prop.line = line;
    prop.symbol = line.word(first, "a picture");
    // "forest/tree" is named "tree". Without a slash find_last_of gives npos, and adding 1 wraps
    // to 0, which keeps the whole symbol.
    prop.name = prop.symbol.substr(prop.symbol.find_last_of('/') + 1);
    // A picture without a position stays at 0, 0, which isPanel takes as filling the slide.
    // Whoever gives x must give y too.
    if (!line.has(first + 1)) return prop;
    prop.x = line.number(first + 1, "how far from the left it stands");
    prop.y = line.number(first + 2, "how far from the top it stands");
    for (std::size_t next = first + 3; line.has(next); ++next) {
        const std::string& word = line.word(next);
        if (word == "flip") {
            prop.flipped = true;
        } else if (word == "scale") {
            prop.scale = line.number(++next, "how many times as large");
        } else if (word == "turn") {
            prop.rotation = line.number(++next, "degrees");
        } else if (word == "turning") {
            prop.turning = line.number(++next, "degrees from state to state");
        } else if (word == "show") {
            prop.shows = line.word(++next, "the label of a frame");
        } else if (word == "as") {
            prop.name = line.word(++next, "a name");
        } else {
            line.fail("scale, turn, turning, flip, show or as");
        }
    }
    return prop;
}

// Whether a line such as "slide fixed" says the word behind its first one.
bool says(const DataNode& line, const char* word) {
    // Any other second word fails the line, so a misspelt "fixed" isn't silently passed over.
    if (line.has(1) && line.word(1) != word) line.fail(word);
    return line.has(1);
}

Props readProps(const DataNode& parent) {
    Props props;
    for (const DataNode& line : parent.children()) props.push_back(readProp(line));
    return props;
}

using States = std::vector<Props>;

// "state" speaks of the next one, "state 2 5-7" of those, and other lines may do so too.
void readState(const DataNode& line, States& states) {
    constexpr int mostStates = 99;
    const Props props = readProps(line);
    const auto add = [&](int from, int to) {
        // The list only grows. If "state 5" comes first, states 1 to 4 are made as well, and they
        // stay empty until other lines fill them.
        if (int(states.size()) < to) states.resize(to);
        for (int state = from; state <= to; ++state)
            for (Prop prop : props) {
                // The turning counts from the start of the stretch: with turn 10 and turning 15,
                // "state 2-4" gives 10, 25 and 40 degrees. Each further stretch on the line starts
                // again at 10, since `prop` is a copy.
                prop.rotation += prop.turning * (state - from);
                states[state - 1].push_back(std::move(prop));
            }
    };
    const int next = int(states.size()) + 1;
    if (!line.has(1)) add(next, next);
    for (std::size_t word = 1; line.has(word); ++word) {
        const Stretch stretch = readStretch(line, word, mostStates, "states such as 2 or 5-7");
        add(stretch.from, stretch.to);
    }
}

// An option while it is read. What a slide says before its options belongs to each of them.
struct OptionText {
    SceneOption option;
    Props things; // in each of its states

    void read(const DataNode& line) {
        const std::string& word = line.word(0);
        if (word == "backdrop")
            option.backdrop.push_back(readProp(line, 1));
        else if (word == "extra")
            option.extra.push_back(readProp(line, 1));
        else if (word == "state")
            readState(line, option.states);
        else
            things.push_back(readProp(line));
    }

    SceneOption finish() {
        // Without a state of its own the option still gets one, or `things` would have nowhere to
        // go.
        if (option.states.empty()) option.states.emplace_back();
        // The shared things go in front of each state's own pictures.
        for (Props& state : option.states)
            state.insert(state.begin(), things.begin(), things.end());
        // This empties the member, so `finish` can be called only once.
        return std::move(option);
    }
};

// `text` is taken by value, so an option adds to its own copy of what the slide said and not to
// that of its neighbours.
SceneOption readOption(const DataNode& option, OptionText text) {
    for (const DataNode& line : option.children()) text.read(line);
    return text.finish();
}

SceneSlide readSlide(const DataNode& slide) {
    SceneSlide read;
    read.fixed = says(slide, "fixed");
    OptionText common;
    for (const DataNode& line : slide.children()) {
        if (line.word(0) != "option") {
            // Such a line reaches only the options that come after it. A `state` line here also
            // counts for them: a bare "state" in the option then speaks of state 2.
            common.read(line);
            continue;
        }
        read.options.push_back(readOption(line, common));
        // The size after adding is the option's number counted from 1; if several options say
        // "first", the last one wins.
        if (says(line, "first")) read.firstOption = static_cast<int>(read.options.size());
    }
    if (read.options.empty()) slide.fail("an option below the slide");
    return read;
}

// The slides share what lies between the margins evenly, in whole units.
void place(std::vector<SceneSlide>& slides, double left, double right) {
    // Widths are the distances between rounded edges, so neighbours meet without a gap. Three
    // slides between 0 and 100 have the edges 0, 33, 67 and 100 and are 33, 34 and 33 wide.
    const auto edge = [&](std::size_t slot) {
        return std::round(left + slot * ((right - left) / slides.size()));
    };
    for (std::size_t slot = 0; slot < slides.size(); ++slot) {
        slides[slot].x = edge(slot);
        slides[slot].width = edge(slot + 1) - edge(slot);
    }
}

} // namespace

Scene Scene::read(const DataNode& file, std::string codename) {
    Scene scene;
    scene.codename = std::move(codename);
    double left = 0, right = stageWidth;
    for (const DataNode& line : file.children()) {
        const std::string& word = line.word(0);
        if (word == "background") {
            scene.background.push_back(readProp(line, 1));
        } else if (word == "depth") {
            for (Prop prop : readProps(line)) {
                // The depth stands on the parent line and goes to each picture below it.
                prop.depth = line.number(1, "how far behind the stage");
                scene.inDepth.push_back(std::move(prop));
            }
        } else if (word == "state") {
            // At the top level a state is an initial state of the level, with the same numbering
            // as the states of an option.
            readState(line, scene.initialStates);
        } else if (word == "margins") {
            left = line.number(1, "how much of the stage stays free at the left");
            // The second margin is measured from the right edge, so it is turned into a position
            // here.
            right = stageWidth - line.number(2, "how much stays free at the right");
        } else if (word == "slide") {
            scene.slides.push_back(readSlide(line));
        } else if (word == "stage" || word == "clip" || word == "routine") {
            scene.directions.push_back(line);
        } else {
            line.fail("background, depth, margins, state, slide, stage, clip or routine");
        }
    }
    // This keeps the promise of at least one initial state, and the play-through starts from
    // number 1.
    if (scene.initialStates.empty()) scene.initialStates.emplace_back();
    place(scene.slides, left, right);
    return scene;
}
