/*
 * Reads the text of a level's stage into a Scene. Scene::read picks a reader by the first word of
 * each top line; slides lead down to options and options to states, and at the bottom readProp
 * makes one Prop of one line. What a slide says outside its options is gathered on the way and
 * copied into the options that follow, so the order of lines matters. At the end the slides share
 * the width of the screen.
 */
#include "tools/packer/Scene.h"

#include <charconv>
#include <cmath>
#include <utility>

namespace {

constexpr double screenWidth = 2272;

using Props = std::vector<Prop>;

// SYMBOL X Y, and then any of: scale S, turn DEGREES, turning DEGREES, flip, show LABEL, as NAME.
Prop readProp(const DataNode& line, std::size_t first = 0) {
    Prop prop;
    prop.line = line;
    prop.symbol = line.word(first, "a picture");
    // Without a slash find_last_of gives npos, and npos + 1 is 0, so the whole symbol becomes the
    // name; "emoji/tree" is called "tree". A later "as" replaces it.
    prop.name = prop.symbol.substr(prop.symbol.find_last_of('/') + 1);
    if (!line.has(first + 1)) return prop;
    prop.x = line.number(first + 1, "how far from the left it stands");
    prop.y = line.number(first + 2, "how far from the top it stands");
    // An option with a value moves next on to that value itself, and the loop then steps to the
    // word after it.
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

Props readProps(const DataNode& parent) {
    Props props;
    for (const DataNode& line : parent.children()) props.push_back(readProp(line));
    return props;
}

using States = std::vector<Props>;

// The first and the last state that a word such as "2" or "5-7" speaks of.
std::pair<std::size_t, std::size_t> readStretch(const DataNode& line, std::size_t index) {
    constexpr std::size_t mostStates = 99;
    const std::string& word = line.word(index);
    const char* const end = word.data() + word.size();
    // Both stay 0 unless a number is read into them, so "5-" fails on to < from, and an empty word
    // on from < 1.
    std::size_t from = 0, to = 0;
    const char* rest = std::from_chars(word.data(), end, from).ptr;
    if (rest == end)
        to = from;
    else if (*rest == '-')
        rest = std::from_chars(rest + 1, end, to).ptr;
    if (rest != end || from < 1 || to < from || to > mostStates)
        line.fail("states such as 2 or 5-7");
    return {from, to};
}

// "state" speaks of the next one, "state 2 5-7" of those, and other lines may do so too.
void readState(const DataNode& line, States& states) {
    const Props props = readProps(line);
    const auto add = [&](std::size_t from, std::size_t to) {
        // States that nobody has spoken of yet are made empty: after two states, "state 5" also
        // makes 3 and 4.
        if (states.size() < to) states.resize(to);
        for (std::size_t state = from; state <= to; ++state)
            for (Prop prop : props) {
                // prop is a copy, so turns don't add up from one stretch to the next: with turning
                // 10, "state 5-7" adds 0, 10 and 20 degrees, and another stretch starts from 0
                // again.
                prop.rotation += prop.turning * double(state - from);
                states[state - 1].push_back(std::move(prop));
            }
    };
    if (!line.has(1)) add(states.size() + 1, states.size() + 1);
    for (std::size_t next = 1; line.has(next); ++next) {
        const auto [from, to] = readStretch(line, next);
        add(from, to);
    }
}

// read and things are copies of what the slide has gathered so far. An option can add to them
// without changing the options after it.
SceneOption readOption(const DataNode& option, SceneOption read, Props things) {
    for (const DataNode& line : option.children()) {
        const std::string& word = line.word(0);
        if (word == "backdrop") {
            read.backdrop.push_back(readProp(line, 1));
        } else if (word == "extra") {
            read.extra.push_back(readProp(line, 1));
        } else if (word == "state") {
            readState(line, read.states);
        } else {
            things.push_back(readProp(line));
        }
    }
    // What stands beside the states belongs to each of them.
    if (read.states.empty()) read.states.emplace_back();
    // The common things go in front, so a state's own things come after them in the list.
    for (Props& state : read.states) state.insert(state.begin(), things.begin(), things.end());
    return read;
}

// What stands beside the options belongs to each of them, if it comes before them.
SceneSlide readSlide(const DataNode& slide) {
    SceneSlide read;
    read.fixed = slide.has(1) && slide.word(1) == "fixed";
    SceneOption common;
    Props things;
    for (const DataNode& line : slide.children()) {
        const std::string& word = line.word(0);
        if (word == "backdrop") {
            common.backdrop.push_back(readProp(line, 1));
        } else if (word == "extra") {
            common.extra.push_back(readProp(line, 1));
        } else if (word == "state") {
            readState(line, common.states);
        } else if (word == "option") {
            read.options.push_back(readOption(line, common, things));
            // The option is in the list by now, so firstOption counts from 1: "first" on the
            // second option gives 2.
            if (line.has(1) && line.word(1) == "first")
                read.firstOption = static_cast<int>(read.options.size());
        } else {
            things.push_back(readProp(line));
        }
    }
    if (read.options.empty()) slide.fail("an option below the slide");
    return read;
}

} // namespace

Scene Scene::read(const DataNode& file, std::string codename) {
    Scene scene;
    scene.codename = std::move(codename);
    for (const DataNode& line : file.children()) {
        const std::string& word = line.word(0);
        if (word == "background") {
            scene.background.push_back(readProp(line, 1));
        } else if (word == "state") {
            readState(line, scene.initialStates);
        } else if (word == "slide") {
            scene.slides.push_back(readSlide(line));
        } else if (word == "stage" || word == "clip") {
            scene.directions.push_back(line);
        } else {
            line.fail("background, state, slide, stage or clip");
        }
    }
    // A scene without state lines still gets one state, an empty one.
    if (scene.initialStates.empty()) scene.initialStates.emplace_back();
    const double width = scene.slides.empty() ? 0 : screenWidth / scene.slides.size();
    for (std::size_t slot = 0; slot < scene.slides.size(); ++slot) {
        scene.slides[slot].x = std::round(slot * width);
        // The width is the distance between two rounded edges, so rounding leaves no gap and no
        // overlap: three slides get 757, 758 and 757, together 2272.
        scene.slides[slot].width = std::round((slot + 1) * width) - std::round(slot * width);
    }
    return scene;
}
