// The StaffNotes are the notes that the words of one staff stand for.
#pragma once

#include "tools/packer/sound/Staff.h"

#include <optional>

class StaffNotes {
public:
    StaffNotes(const Staff& staff, const Rhythm& rhythm);

    std::vector<Note> notes;
    int end = 0; // the words from the beginning of the sound to the staff's last

private:
    int playOnce(int at);
    std::size_t playWord(const Word& word, int at);
    void playTone(std::vector<double> pitches, double at, double length, double strength);
    std::vector<double> readTone(const Word& word, std::string_view tone, int at) const;
    std::optional<double> readPitch(std::string_view text, int at) const;
    void shape(Note& note) const;

    const Staff& staff;
    const Rhythm& rhythm;
};
