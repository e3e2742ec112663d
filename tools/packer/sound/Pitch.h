// How the words of a score become pitches, as MIDI keys: "c5", "fs4" and "eb4" are notes, "Am" is a
// chord.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Its three tones in semitones above some c, the root first.
using Chord = std::array<int, 3>;

std::optional<Chord> readChord(std::string_view symbol);

// The root of the chord, or the tone of that number, in the octaves from `lowest` up.
double rootOf(const Chord& chord, double lowest);
double toneOf(const Chord& chord, double lowest, int number);

// A note such as "c5", moved by so many white keys. Takes from the text what it has read.
std::optional<double> takeNote(std::string_view& text, int whiteKeys = 0);

// The text must be a number of semitones, such as "+3" or "-0.5", or empty.
std::optional<double> readSemitones(std::string_view text);

bool take(std::string_view& text, char letter);

// Between 1 and 9; 0 when the text begins with no such digit.
int takeDigit(std::string_view& text);

// The parts of a text between separators.
std::vector<std::string_view> split(std::string_view text, char separator);
