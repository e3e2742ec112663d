// A SoundText is the text of one sound: its settings, and the staves that play together.
#pragma once

#include "tools/packer/sound/Staff.h"

class SoundText {
public:
    // A setting among the lines holds for those below it. `step` is how many seconds a word takes.
    SoundText(const Vocabulary& vocabulary, const DataNode& text, double step);

    double length() const { return words * rhythm.step; }

    std::vector<Note> notes;
    std::vector<double> takes{0, 2, -1, 1, -2, 3, -3, 1.5}; // semitones by which its takes differ
    double loud = 1;
    bool loops = false;

private:
    bool readSetting(const DataNode& line);
    void readTempo(const DataNode& line);
    void readChords(const DataNode& line);
    void readStaff(const DataNode& line);

    const Vocabulary& vocabulary;
    Rhythm rhythm;
    int words = 0;                        // that the whole sound takes
    std::vector<const DataNode*> manners; // of all staves to come
};
