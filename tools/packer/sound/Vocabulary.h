// The Vocabulary is whatever has been introduced and can now be played.
#pragma once

#include "tools/packer/sound/Score.h"

#include <map>

// A word of a sound's text, such as a note.
struct Word {
    std::string_view text;
    const DataNode* line; // which an error in the word names
};

struct Vocabulary {
    std::map<std::string, Instrument> instruments;
    std::map<std::string, std::vector<Note>> gestures;
    std::map<std::string, std::vector<std::string>> tunes;

    // The words of a line. A tune stands for its own words.
    std::vector<Word> wordsOf(const DataNode& line, std::size_t first = 0) const;
};
