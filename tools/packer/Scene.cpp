#include "tools/packer/Scene.h"

#include <cmath>

namespace {

constexpr double screenWidth = 2272;

using Props = std::vector<Prop>;

// SYMBOL X Y, and then any of: scale S, turn DEGREES, flip, show LABEL, as NAME.
Prop readProp(const DataNode& line, std::size_t first = 0) {
    Prop prop;
    prop.line = line;
    prop.symbol = line.word(first, "a picture");
    prop.name = prop.symbol.substr(prop.symbol.find_last_of('/') + 1);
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
        } else if (word == "show") {
            prop.shows = line.word(++next, "the label of a frame");
        } else if (word == "as") {
            prop.name = line.word(++next, "a name");
        } else {
            line.fail("scale, turn, flip, show or as");
        }
    }
    return prop;
}

Props readProps(const DataNode& parent) {
    Props props;
    for (const DataNode& line : parent.children()) props.push_back(readProp(line));
    return props;
}

SceneOption readOption(const DataNode& option, const Props& backdrop, const Props& common) {
    SceneOption read;
    read.backdrop = backdrop;
    Props things = common;
    for (const DataNode& line : option.children()) {
        const std::string& word = line.word(0);
        if (word == "backdrop") {
            read.backdrop.push_back(readProp(line, 1));
        } else if (word == "extra") {
            read.extra.push_back(readProp(line, 1));
        } else if (word == "state") {
            read.states.push_back(readProps(line));
        } else {
            things.push_back(readProp(line));
        }
    }
    // What stands beside the states belongs to each of them.
    if (read.states.empty()) read.states.emplace_back();
    for (Props& state : read.states) state.insert(state.begin(), things.begin(), things.end());
    return read;
}

// What stands beside the options belongs to each of them, if it comes before them.
SceneSlide readSlide(const DataNode& slide) {
    SceneSlide read;
    read.fixed = slide.has(1) && slide.word(1) == "fixed";
    Props backdrop, common;
    for (const DataNode& line : slide.children()) {
        if (line.word(0) == "backdrop") {
            backdrop.push_back(readProp(line, 1));
        } else if (line.word(0) == "option") {
            read.options.push_back(readOption(line, backdrop, common));
            if (line.has(1) && line.word(1) == "first")
                read.firstOption = static_cast<int>(read.options.size());
        } else {
            common.push_back(readProp(line));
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
            scene.initialStates.push_back(readProps(line));
        } else if (word == "slide") {
            scene.slides.push_back(readSlide(line));
        } else if (word == "stage" || word == "clip") {
            scene.directions.push_back(line);
        } else {
            line.fail("background, state, slide, stage or clip");
        }
    }
    if (scene.initialStates.empty()) scene.initialStates.emplace_back();
    const double width = scene.slides.empty() ? 0 : screenWidth / scene.slides.size();
    for (std::size_t slot = 0; slot < scene.slides.size(); ++slot) {
        scene.slides[slot].x = std::round(slot * width);
        scene.slides[slot].width = std::round((slot + 1) * width) - std::round(slot * width);
    }
    return scene;
}
