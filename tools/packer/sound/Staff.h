// A Staff is a line of notes in the text of a sound, with all that is said about it.
#pragma once

#include "tools/packer/sound/Pitch.h"
#include "tools/packer/sound/Vocabulary.h"

#include <utility>

// What all staves of a sound keep to.
struct Rhythm {
    double step = 0;           // seconds that a word takes
    int beat = 0, bar = 0;     // words that they take; 0 in a sound without bars
    std::vector<Chord> chords; // one for each word of music
};

struct Staff {
    // `manners` are the settings that stand above it.
    Staff(const DataNode& line, const Vocabulary& vocabulary, const Rhythm& rhythm,
          std::vector<const DataNode*> manners);

    const DataNode& line;
    const Instrument* instrument = nullptr; // or else
    const std::vector<Note>* gesture = nullptr;
    std::vector<const DataNode*> manners;
    Manner manner;
    std::vector<double> swell = {1};
    std::vector<Word> words;
    int whiteKeys = 0;                          // by which its notes are moved within the scale
    std::vector<std::pair<int, int>> stretches; // the words between which it plays

private:
    void findPlayer(const Vocabulary& vocabulary);
    void read(const DataNode& below, const Vocabulary& vocabulary, const Rhythm& rhythm);
    void readBars(const DataNode& below, const Rhythm& rhythm);
};

// All that stand behind the first word.
std::vector<double> numbersOf(const DataNode& line);
