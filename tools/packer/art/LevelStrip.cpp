#include "tools/packer/art/LevelStrip.h"

#include <algorithm>
#include <map>

namespace {

constexpr int endings = 2;
constexpr int column = 693;    // from one level to the next
constexpr int branch = 250;    // how far the endings stand above and below the others
constexpr double slope = 0.08; // degrees by which a line turns for each unit up or down

// Capitals stand for the level's number N, its subject S and its place X Y. T is a turn.
constexpr std::string_view line = R"(
	level/line X Y turn T as line_N)";
constexpr std::string_view place = R"(
	level_N X Y as level_N show 1)";
constexpr std::string_view button = R"(
clip level_N/color
	level/color
	emoji/S 0 115 scale 0.72
clip level_N
	frame closed level/closed
	frame open level/open
	frame selected level/selected
	emoji/S 0 115 scale 0.72 alpha 0.7 in 2 3
	level_N/color in 2 3 as color)";
constexpr std::string_view number = R"(
	level_N/number
picture level_N/number text "N" 0 384 84 white)";

std::string fill(std::string_view text, const std::map<char, std::string>& words) {
    std::string filled;
    for (const char letter : text) {
        const auto word = words.find(letter);
        filled += word == words.end() ? std::string(1, letter) : word->second;
    }
    return filled;
}

} // namespace

DataNode writeLevelStrip(const DataNode& order) {
    std::string strip = "clip levels", buttons;
    const int regular = int(order.children().size()) - endings;
    int index = 0;
    for (const DataNode& level : order.children()) {
        const int y = index < regular ? 0 : index == regular ? -branch : branch;
        const std::map<char, std::string> words = {
            {'N', std::to_string(index + 1)},
            {'S', level.word(2, "a subject of the picture set")},
            {'X', std::to_string(column * std::min(index, regular))},
            {'Y', std::to_string(y)},
            {'T', std::to_string(slope * y)}};
        if (index > 0) strip += fill(line, words);
        strip += fill(place, words);
        buttons += fill(button, words);
        if (index < regular) buttons += fill(number, words);
        ++index;
    }
    return DataNode::read(strip + buttons, "the level strip");
}
