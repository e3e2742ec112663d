// A DataNode is a single line of a source text: its words are the tokens, the deeper lines below
// it are its children, and "#" begins a comment. Levels, art, scores and settings are all written
// this way. A comma is a word of its own; quotes make one word of anything, such as "over, # 1".
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What a word such as "900" or "+80" says; nothing when it is no number.
std::optional<double> toNumber(std::string_view word);

class DataNode {
public:
    // Both throw a DataError that names the file and the line. The node returned stands for the
    // whole text: it has no tokens, and the lines that are not indented are its children.
    static DataNode readFile(const std::filesystem::path& path);
    static DataNode read(std::string_view text, std::string fileName);

    const std::vector<std::string>& tokens() const { return words; }
    const std::vector<DataNode>& children() const { return lines; }

    std::size_t size() const { return words.size(); }
    bool has(std::size_t index) const { return index < words.size(); }

    // The word at an index; fails with "expected ..." when the line is too short.
    const std::string& word(std::size_t index, std::string_view expected = "another word") const;
    double number(std::size_t index, std::string_view expected = "a number") const;
    bool isNumber(std::size_t index) const;

    // The same text with a letter in its words replaced.
    DataNode filled(char letter, const std::string& by) const;

    // Throws a DataError such as `levels/forest/cues:12: expected a frame number`.
    [[noreturn]] void fail(std::string_view expected) const;

private:
    void readWords(std::string_view line);

    std::vector<std::string> words;
    std::vector<DataNode> lines;
    std::string place;
};
