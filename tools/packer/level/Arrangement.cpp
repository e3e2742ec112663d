/*
 * Turns a key such as "12_23" into the slide, option and state of each slot, and looks up in the
 * scene what stands there. A key counts from 1 and is checked against the scene, while the slots
 * count from 0. The scene is kept by pointer and has to outlive the arrangement.
 */
#include "tools/packer/level/Arrangement.h"

#include "data/DataError.h"

#include <charconv>
#include <sstream>

namespace {

std::vector<std::string> partsOf(const std::string& key) {
    std::vector<std::string> parts;
    std::istringstream text(key);
    for (std::string part; std::getline(text, part, '_');) parts.push_back(part);
    return parts;
}

// 0 for what is no number.
std::size_t numberOf(std::string_view digits) {
    std::size_t number = 0;
    const char* const end = digits.data() + digits.size();
    // Empty text and a number too large both leave 0 here, and "2x" stops before the end.
    return std::from_chars(digits.data(), end, number).ptr == end ? number : 0;
}

std::size_t index(std::string_view digits, std::size_t count, const std::string& key) {
    const std::size_t number = numberOf(digits);
    // What is no number arrives as 0, so the lower bound refuses it too.
    if (number < 1 || number > count) throw DataError("no arrangement has the key " + key);
    return number - 1;
}

// "12" is option 12 where there are as many, else option 1 in state 2.
std::size_t digitsOfOption(std::string_view number, std::size_t options) {
    std::size_t digits = number.size();
    while (digits > 1 && numberOf(number.substr(0, digits)) > options) --digits;
    return digits;
}

} // namespace

Arrangement::Arrangement(const Scene& scene)
    : scene(&scene) {
    for (std::size_t slide = 0; slide < scene.slides.size(); ++slide)
        slots.push_back({slide, std::size_t(scene.slides[slide].firstOption - 1), 0});
}

Arrangement::Arrangement(const Scene& scene, const std::string& key)
    : scene(&scene) {
    std::vector<std::string> parts = partsOf(key);
    // One part more than there are slides means that the key begins with an initial state. With
    // two slides of three options each, "2_112_211" is initial state 2, then slide 1 with option 1
    // in state 2, then slide 2 with option 1 in state 1.
    if (parts.size() == scene.slides.size() + 1) {
        initialState = index(parts.front(), scene.initialStates.size(), key);
        parts.erase(parts.begin());
    }
    if (parts.size() != scene.slides.size()) throw DataError("no arrangement has the key " + key);
    for (const std::string_view part : parts) {
        Choice choice;
        // A slide is always one digit. An empty part fails here, before substr(1) could throw an
        // error of another kind.
        choice.slide = index(part.substr(0, 1), scene.slides.size(), key);
        const auto& options = scene.slides[choice.slide].options;
        const std::string_view number = part.substr(1);
        const std::size_t digits = digitsOfOption(number, options.size());
        choice.option = index(number.substr(0, digits), options.size(), key);
        // With no digits left the state stays 0, the first.
        if (digits < number.size())
            choice.state = index(number.substr(digits), options[choice.option].states.size(), key);
        slots.push_back(choice);
    }
}

const SceneOption& Arrangement::optionIn(std::size_t slot) const {
    return scene->slides[slots[slot].slide].options[slots[slot].option];
}

const std::vector<Prop>& Arrangement::thingsIn(std::size_t slot) const {
    return optionIn(slot).states[slots[slot].state];
}
