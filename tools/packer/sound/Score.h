// A Score is the text of a sound: an effect of a few notes or a whole track of music, written for
// the instruments of a sound font. Nothing that sounds in the game was recorded.
//
// assets/sounds/README.md tells how to write one.
#pragma once

#include "data/DataNode.h"

#include <map>
#include <string>
#include <vector>

// How something is played: an instrument, or a single line of a score.
struct Manner {
    double loudness = 1;
    double pan = 0;    // from -1 at the left to 1 at the right
    double echo = 0.1; // how much of the room is heard
    double pitch = 0;  // semitones
    double bright = 0; // octaves by which the overtones reach higher, or less high
    double attack = 0; // seconds until a note has its full loudness
    double ring = 0;   // seconds for which a note sounds on after its words
    double touch = 1;  // the part of its words for which a note is held
    double vibratoDepth = 0, vibratoSpeed = 0; // semitones, and times a second
};

struct Instrument {
    DataNode line;      // where it was introduced
    std::string preset; // its name in the sound font
    double home = 60;   // the pitch that "x" plays, as a MIDI key
    Manner manner;
};

// One tone. Times are seconds from the beginning of the sound.
struct Note {
    const Instrument* instrument = nullptr;
    double start = 0, length = 0;
    double strength = 0.8;
    std::vector<double> pitches;     // it glides evenly from each to the next
    std::vector<double> swell = {1}; // and so does its loudness
    Manner manner;
};

struct Score {
    std::string name; // of the sound's class, such as "SFX_birds" or "Mus_calm"
    bool isMusic = false;
    bool loops = false;
    double length = 0;
    double loudness = 1; // beside other effects, or beside other music
    std::vector<Note> notes;
};

// A Songbook reads scores. What one of them introduces, be it an instrument, a gesture or a tune,
// can be played by all that are read after it. The notes look at its instruments.
class Songbook {
public:
    std::vector<Score> read(const DataNode& file);

private:
    struct Part;
    class Sheet;

    void introduceInstrument(const DataNode& line);
    void introduceTune(const DataNode& line);
    Score readMusic(const DataNode& line) const;
    std::vector<Score> readEffects(const DataNode& line) const;

    std::map<std::string, Instrument> instruments;
    std::map<std::string, std::vector<Note>> gestures;
    std::map<std::string, std::vector<std::string>> tunes;
};

// The value of a curve of evenly spaced points at a place between 0, its beginning, and 1.
double pointAlong(const std::vector<double>& curve, double place);
