#include "tools/packer/art/LevelStrip.h"

#include <algorithm>
#include <sstream>

namespace {

constexpr int endings = 2;
constexpr int column = 693;    // from one level to the next
constexpr int branch = 250;    // how far the endings stand above and below the row
constexpr double slope = 0.08; // degrees by which a line turns for each unit up or down

void writeButton(std::ostream& text, const std::string& name, const std::string& icon) {
    text << "clip " << name << "/color\n"
         << "\tlevel/color\n"
         << "\temoji/" << icon << " 0 115 scale 0.72\n"
         << "clip " << name << '\n'
         << "\tframe closed level/closed\n"
         << "\tframe open level/open\n"
         << "\tframe selected level/selected\n"
         << "\temoji/" << icon << " 0 115 scale 0.72 alpha 0.7 in 2 3\n"
         << "\t" << name << "/color in 2 3 as color\n";
}

} // namespace

DataNode writeLevelStrip(const DataNode& order) {
    std::ostringstream strip, buttons;
    strip << "clip levels\n";
    const int regular = int(order.children().size()) - endings;
    int index = 0;
    for (const DataNode& level : order.children()) {
        const int number = index + 1;
        const int x = column * std::min(index, regular);
        const int y = index < regular ? 0 : index == regular ? -branch : branch;
        const std::string name = "level_" + std::to_string(number);
        if (index > 0)
            strip << "\tlevel/line " << x << ' ' << y << " turn " << y * slope << " as line_"
                  << number << '\n';
        strip << '\t' << name << ' ' << x << ' ' << y << " as " << name << " show 1\n";
        writeButton(buttons, name, level.word(2, "a subject of the picture set"));
        if (index < regular)
            buttons << "\tlevel/number/" << number << '\n'
                    << "picture level/number/" << number << " text \"" << number
                    << "\" 0 306 84 white\n";
        ++index;
    }
    return DataNode::read(strip.str() + buttons.str(), "the level strip");
}
