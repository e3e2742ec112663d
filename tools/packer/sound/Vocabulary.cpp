/*
 * Turns a line's tokens into words that view its text or a tune's, so both must outlive them;
 * tunes within tunes stay names.
 */
#include "tools/packer/sound/Vocabulary.h"

std::vector<Word> Vocabulary::wordsOf(const DataNode& line, std::size_t first) const {
    std::vector<Word> words;
    for (std::size_t i = first; i < line.size(); ++i) {
        const std::string& text = line.tokens()[i];
        if (const auto tune = tunes.find(text); tune != tunes.end())
            for (const std::string& word : tune->second) words.push_back({word, &line});
        else
            words.push_back({text, &line});
    }
    return words;
}
