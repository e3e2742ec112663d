// The key of a clip says which arrangement it shows: "12_23" is slide 1 with option 2, then slide 2
// with option 3. Texts may write a pattern instead, such as "12_*", and speak of several clips.
#pragma once

#include <string>
#include <string_view>

// Whether a word names arrangements, and not a run or any other clip.
bool isKey(std::string_view word);
bool isPattern(std::string_view word);

// How much of the key the word spells out, most when it is the key itself; 0 when it means another
// clip.
std::size_t closeness(const std::string& word, const std::string& key);

inline bool fits(const std::string& word, const std::string& key) {
    return closeness(word, key) > 0;
}
