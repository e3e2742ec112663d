/*
 * Reads indented text into a tree of DataNodes. read takes the text line by line, has readWords
 * split each line, and finds its parent from the indentations still open. The nodes own copies of
 * their words, so the text may go afterwards. Each node keeps its place, which fail puts in front
 * of the message.
 */
#include "data/DataNode.h"

#include "data/DataError.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>

namespace {

// The carriage return counts as blank, so lines that end in "\r\n" read the same.
constexpr std::string_view blanks = " \t\r";

std::string_view takeLine(std::string_view& text) {
    const std::string_view line = text.substr(0, text.find('\n'));
    // The last line may lack a line break, and then there is no extra character to remove.
    text.remove_prefix(std::min(text.size(), line.size() + 1));
    return line;
}

} // namespace

std::optional<double> toNumber(std::string_view word) {
    // from_chars takes a minus sign but no plus.
    if (word.starts_with('+')) word.remove_prefix(1);
    double number = 0;
    const char* const end = word.data() + word.size();
    const auto [rest, error] = std::from_chars(word.data(), end, number);
    // The whole word must be used up, so "90x" is no number; from_chars also accepts "inf" and
    // "nan", which are turned away here.
    if (error != std::errc() || rest != end || !std::isfinite(number)) return std::nullopt;
    return number;
}

DataNode DataNode::readFile(const std::filesystem::path& path) {
    std::error_code trouble;
    const auto size = std::filesystem::file_size(path, trouble);
    std::string text(trouble ? 0 : size, ' ');
    std::ifstream file(path, std::ios::binary);
    if (trouble || !file.read(text.data(), std::streamsize(text.size())))
        throw DataError(path.string() + " can't be read");
    return read(text, path.string());
}

DataNode DataNode::read(std::string_view text, std::string fileName) {
    DataNode root;
    root.place = std::move(fileName);

    std::vector<std::string_view> levels{""}; // the indentations that lines above have left open
    for (int number = 1; !text.empty(); ++number) {
        std::string_view line = takeLine(text);
        const std::string_view indentation = line.substr(0, line.find_first_not_of(blanks));
        line.remove_prefix(indentation.size());

        DataNode node;
        // The place must be set before readWords, which may fail. Blank lines and comments count
        // in the number too.
        node.place = root.place + ":" + std::to_string(number);
        node.readWords(line);
        // Skipped before the indentation is looked at, so blank lines and comments may stand at
        // any depth.
        if (node.words.empty()) continue;

        // A deeper line must repeat the open indentation exactly and add to it, so tabs and spaces
        // can't be swapped. The first line with words can't be indented, as it would have no
        // parent.
        const bool deeper = !root.lines.empty() && indentation.size() > levels.back().size() &&
                            indentation.starts_with(levels.back());
        if (deeper) levels.push_back(indentation);
        while (levels.back().size() > indentation.size()) levels.pop_back();
        // With 0 and 4 spaces open, a line with 2 closes the 4 and then fails, as it matches
        // neither.
        if (levels.back() != indentation) node.fail("the indentation of a line above");

        DataNode* parent = &root;
        // The parent is the latest line at each open level. It is looked up anew for every line,
        // since push_back may move the nodes.
        for (std::size_t depth = 1; depth < levels.size(); ++depth) parent = &parent->lines.back();
        parent->lines.push_back(std::move(node));
    }
    return root;
}

void DataNode::readWords(std::string_view line) {
    while (true) {
        line.remove_prefix(std::min(line.size(), line.find_first_not_of(blanks)));
        if (line.empty() || line.front() == '#') return;

        if (line.front() == '"') {
            const std::size_t end = line.find('"', 1);
            if (end == line.npos) fail("a closing quote");
            words.emplace_back(line.substr(1, end - 1));
            line.remove_prefix(end + 1);
        } else {
            // The first character is no blank, comma, quote or "#" in the second case, so each
            // round takes at least one character.
            const std::size_t end = line.front() == ',' ? 1 : line.find_first_of(" \t\r,#\"");
            words.emplace_back(line.substr(0, end));
            line.remove_prefix(words.back().size());
        }
    }
}

const std::string& DataNode::word(std::size_t index, std::string_view expected) const {
    if (!has(index)) fail(expected);
    return words[index];
}

double DataNode::number(std::size_t index, std::string_view expected) const {
    const std::optional<double> number = toNumber(word(index, expected));
    if (!number) fail(expected);
    return *number;
}

bool DataNode::isNumber(std::size_t index) const {
    return has(index) && toNumber(words[index]);
}

DataNode DataNode::filled(char letter, const std::string& by) const {
    DataNode node = *this;
    // The search goes on behind the inserted text, so a replacement that contains the letter isn't
    // replaced again: with "n1" for n, "xn" becomes "xn1".
    for (std::string& word : node.words)
        for (std::size_t at = word.find(letter); at != word.npos;
             at = word.find(letter, at + by.size()))
            word.replace(at, 1, by);
    for (DataNode& line : node.lines) line = line.filled(letter, by);
    return node;
}

void DataNode::fail(std::string_view expected) const {
    throw DataError(place + ": expected " + std::string(expected));
}
