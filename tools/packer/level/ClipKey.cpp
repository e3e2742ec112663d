/*
 * Compares words of a text with the keys of clips and ranks the fits, so that the closest can be
 * chosen.
 */
#include "tools/packer/level/ClipKey.h"

#include <fnmatch.h>

namespace {

// How many characters the pattern leaves no choice about.
std::size_t spelledOut(std::string_view pattern) {
    bool free = false;
    std::size_t count = 0;
    for (const char letter : pattern) {
        if (letter == '[') free = true;
        if (!free && letter != '*' && letter != '?') ++count;
        if (letter == ']') free = false;
    }
    return count;
}

} // namespace

bool isKey(std::string_view word) {
    return !word.empty() && std::string_view("0123456789*?[").find(word.front()) != word.npos;
}

bool isPattern(std::string_view word) {
    return word.find_first_of("*?[") != word.npos;
}

std::size_t closeness(const std::string& word, const std::string& key) {
    if (word == key) return 2 + key.size();
    // Keeps "*" from meaning "intro" or a run.
    if (isKey(word) != isKey(key) || fnmatch(word.c_str(), key.c_str(), 0) != 0) return 0;
    // "12_[23]*" spells out 3 characters and gives 4, "*" gives 1, and "12_23" itself gives 7 for
    // its own key, more than a pattern can reach.
    return 1 + spelledOut(word);
}
