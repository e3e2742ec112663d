/*
 * Reads the commands of a line by the table of usages, which is both the grammar and the text of
 * the errors. The line is cut at its commas, and each piece is compared word by word with the
 * usage of its command. The names of the parameters matter, since they decide whether a word or a
 * number is read.
 */
#include "tools/packer/level/CueCommands.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <sstream>

namespace {

// What each command takes; an argument in brackets may be left out.
constexpr std::array usages = {
    "playFX effect [volume] [pan]",
    "playFXLoop effect [volume] [loops] [pan]",
    "fadeFX effect volume [seconds]",
    "stopFX effect",
    "playMusic track [volume] [loops]",
    "fadeMusic track volume [seconds]",
    "fadeInMusic track [seconds]",
    "fadeOutMusic track [seconds]",
    "fadeOutAndStopMusic track [seconds]",
    "stopMusic track",
    "goOn [state]",
    "end [ending]",
    "setSlideOptionState slide option state",
    "raiseState slot states",
    "extra",
    "shake [seconds] [sideways] [upwards]",
    "achievement name",
    "stop",
    "showLanguage child",
    "addAnimation companion",
};

std::vector<std::string> split(const std::string& text) {
    std::istringstream words(text);
    return {std::istream_iterator<std::string>(words), {}};
}

// Compares whole words and gives an empty string for what is no command, which readCommand() takes
// for an effect.
std::string usageOf(const std::string& command) {
    const auto usage = std::ranges::find_if(
        usages, [&](const std::string& usage) { return split(usage).front() == command; });
    return usage == usages.end() ? "" : *usage;
}

bool isName(const std::string& parameter) {
    constexpr std::array names = {"effect", "name", "child", "companion"};
    return std::ranges::count(names, parameter) > 0;
}

// "*" stands for every slide or for every option.
bool mayBeAll(const std::string& parameter) {
    return parameter == "slide" || parameter == "option";
}

Value readArgument(const DataNode& line, std::size_t index, const std::string& parameter,
                   const std::string& usage) {
    const std::string& word = line.word(index);
    // A name is taken as it stands, even if it looks like a number. A track may be either, so it
    // is a word only when it can't be read as a number.
    if (isName(parameter) || (parameter == "track" && !line.isNumber(index))) return word;
    if (mayBeAll(parameter) && word == "*") return word;
    const double number = line.number(index, usage);
    // Whole numbers are kept as int, so "2" becomes 2 and "0.5" stays a double.
    return number == std::floor(number) ? Value(static_cast<int>(number)) : Value(number);
}

Command readCommand(const DataNode& line, std::size_t first, std::size_t end) {
    if (first == end) line.fail("a command");
    Command command{line.word(first)};
    std::string usage = usageOf(command.name);
    // The position stays on the word, so that it is read again as the first argument: "birds 0.5"
    // becomes playFX with "birds" and 0.5.
    if (usage.empty()) {
        command.name = "playFX";
        usage = usageOf(command.name);
    } else {
        ++first;
    }

    std::vector<std::string> parameters = split(usage);
    parameters.erase(parameters.begin());
    for (std::string& parameter : parameters) {
        const bool mayBeMissing = parameter.front() == '[';
        // Arguments are matched by position, so they can be left out only from the end: a pan for
        // playFXLoop needs the volume and the loops before it.
        if (first == end && mayBeMissing) break;
        if (first == end) line.fail(usage);
        if (mayBeMissing) parameter = parameter.substr(1, parameter.size() - 2);
        command.arguments.push_back(readArgument(line, first++, parameter, usage));
    }
    // Words beyond the last parameter are an error.
    if (first != end) line.fail(usage);
    return command;
}

} // namespace

std::vector<Command> readCommands(const DataNode& line) {
    const auto& words = line.tokens();
    std::vector<Command> commands;
    // Position 0 is the line's first word, which is no command, and is passed over as if it were a
    // comma. Two commas in a row, or one at the end, leave an empty piece, which readCommand()
    // refuses.
    std::size_t comma = 0;
    do {
        const std::size_t first = comma + 1;
        comma = std::find(words.begin() + first, words.end(), ",") - words.begin();
        commands.push_back(readCommand(line, first, comma));
    } while (comma != words.size());
    return commands;
}
