/*
 * Checks the reader of indented text: how lines become a tree of words, which place an error
 * names, and which words count as numbers. Trees are compared through a one-line outline, errors
 * through their message.
 */
#include "data/DataNode.h"
#include "data/DataError.h"

#include <gtest/gtest.h>

namespace {

// One line a node: "/" between the words, brackets around the children.
std::string outline(const DataNode& node) {
    std::string text;
    // The root has no words of its own, so a file's outline starts at the bracket. An empty word
    // shows as two slashes in a row.
    for (const std::string& word : node.tokens()) text += (text.empty() ? "" : "/") + word;
    if (node.children().empty()) return text;
    text += "[";
    for (const DataNode& child : node.children())
        text += (text.back() == '[' ? "" : " ") + outline(child);
    return text + "]";
}

std::string errorOf(std::string_view text) {
    try {
        DataNode::read(text, "scene");
    } catch (const DataError& error) {
        return error.what();
    }
    // Stands for a text that was read without an error.
    return "none";
}

} // namespace

TEST(DataNode, ReadsLinesAsATree) {
    // As the cases have it, a comma is a word of its own unless quoted, quotes also protect spaces
    // and #, and a closing quote ends the word even with a letter right behind it. Empty lines and
    // comments don't count for the depth.
    struct {
        const char* text;
        const char* expected;
    } const cases[] = {
        {"", ""},
        {"\n  # nothing\n\n", ""},
        {"a\nb c", "[a b/c]"},
        {"a\n\tb\n\t\tc\n\td\ne\r\n\tf\r\n", "[a[b[c] d] e[f]]"},
        {"a\n      b\n\n# less deep than what it stands among\n      c\n  ", "[a[b c]]"},
        {"36 heroVEffort, axeOut # he takes it", "[36/heroVEffort/,/axeOut]"},
        {"say \"one, two # three\" \"\",\"x\"y", "[say/one, two # three//,/x/y]"},
    };
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(outline(DataNode::read(text, "scene")), expected) << text;
}

TEST(DataNode, NamesThePlaceOfAnError) {
    EXPECT_EQ(errorOf("a\n\n  \"b"), "scene:3: expected a closing quote");
    // In turn: depth with no parent above, a depth between two known ones, and tabs mixed with
    // spaces in both directions. Indentation has to match a line above exactly, not just in width.
    for (const char* text : {"  a", "a\n    b\n  c", "a\n  b\n\tc", "a\n\tb\n    c"})
        EXPECT_TRUE(errorOf(text).ends_with("expected the indentation of a line above")) << text;
    EXPECT_THROW(DataNode::readFile("no/such/file"), DataError);
    EXPECT_THROW(DataNode::readFile("/"), DataError);
}

TEST(DataNode, ReadsNumbers) {
    const DataNode file = DataNode::read("at 12 -0.5 +43 12_23 nan 1e999", "cues");
    const DataNode& line = file.children().front();
    EXPECT_EQ(line.number(1), 12);
    EXPECT_EQ(line.number(2), -0.5);
    EXPECT_EQ(line.number(3), 43);
    // Word 0 is "at", 4 has an underscore, 5 is nan, 6 is too large for a double, and 7 lies
    // behind the last word.
    for (const int index : {0, 4, 5, 6, 7}) {
        EXPECT_FALSE(line.isNumber(index));
        EXPECT_THROW(line.number(index), DataError);
    }
    try {
        line.word(7, "a frame number");
        // Reached only if word doesn't throw; without it, a missing error would pass unnoticed.
        FAIL();
    } catch (const DataError& error) {
        EXPECT_STREQ(error.what(), "cues:1: expected a frame number");
    }
}
