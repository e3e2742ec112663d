// A Score is the notes of one sound: an effect or a whole track of music. Nothing that sounds in
// the game was recorded; assets/sounds/README.md tells how it is written.
#pragma once

#include "data/DataNode.h"

#include <string>
#include <vector>

// How something is played: an instrument, or a single line.
struct Manner {
    double loud = 1;
    double pitch = 0;  // semitones
    double pan = 0;    // from -1 at the left to 1 at the right
    double echo = 0.1; // how much of the room is heard
    double bright = 0; // octaves by which the overtones reach higher, or less high
    double touch = 1;  // the part of its words for which a note is held
    double attack = 0; // milliseconds until a note has its full loudness
    double ring = 0;   // milliseconds for which it sounds on after its words
    double vibratoDepth = 0, vibratoSpeed = 0; // semitones, and times a second

    // Takes up what a line such as "pan -0.5" says. False for a line that says something else.
    bool read(const DataNode& line);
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
    double strength = 1;
    std::vector<double> pitches; // it glides evenly from each to the next
    std::vector<double> swell;   // and so does its loudness
    Manner manner;
};

struct Score {
    const DataNode* text; // where it is written
    std::string name;     // of the sound's class, such as "SFX_birds" or "Mus_calm"
    bool isMusic = false;
    bool loops = false;
    double length = 0;
    double loud = 1; // beside other effects, or beside other music
    std::vector<Note> notes;
};

// The value of a curve of evenly spaced points at a place between 0, its beginning, and 1.
double pointAlong(const std::vector<double>& curve, double place);
