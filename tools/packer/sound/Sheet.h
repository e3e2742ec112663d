// A Sheet is one sound while it is read from its text.
#pragma once

#include "tools/packer/sound/Pitch.h"
#include "tools/packer/sound/Score.h"

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Whatever has been introduced and can now be played.
struct Cast {
    std::map<std::string, Instrument> instruments;
    std::map<std::string, std::vector<Note>> gestures;
    std::map<std::string, std::vector<std::string>> tunes;
};

class Sheet {
public:
    // A setting among the lines holds for those below it. `step` is how many seconds a word takes.
    Sheet(const Cast& cast, const DataNode& text, double step);

    double length() const { return words * step; }

    std::vector<Note> notes;
    std::vector<double> takes; // the semitones by which numbered takes of the sound differ
    double loud = 1;
    bool loops = false;

private:
    struct Word;
    struct Part;

    bool readSetting(const DataNode& line);
    void readTempo(const DataNode& line);
    void readChords(const DataNode& line);
    Part readPart(const DataNode& line) const;
    std::vector<double> readBars(const DataNode& line) const;
    void addWords(std::vector<Word>& words, const DataNode& line, std::size_t first) const;

    void perform(const Part& part);
    double playOnce(const Part& part, double at);
    std::size_t playWord(const Part& part, const Word& word, double at);
    void playTone(const Part& part, std::vector<double> pitches, double at, double length,
                  double strength);
    std::vector<double> readTone(const Part& part, const Word& word, std::string_view tone,
                                 double at) const;
    std::optional<double> readPitch(const Part& part, std::string_view text, double at) const;

    const Cast& cast;
    double step;
    int beat = 0;     // words that a beat takes; 0 in a sound without bars
    int bar = 0;      // words that a bar takes
    double words = 0; // that the whole sound takes
    std::vector<const DataNode*> manners;
    std::vector<Chord> chords; // one for each word
};
