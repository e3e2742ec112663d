/*
 * Reads one sound line by line into settings and notes. Settings change the rhythm and the manners
 * for the lines below them; any other line becomes a Staff, which StaffNotes plays in the rhythm
 * known so far. The notes of all staves are gathered in one list, and the longest staff decides
 * the length.
 */
#include "tools/packer/sound/SoundText.h"

#include "tools/packer/sound/StaffNotes.h"

#include <algorithm>

SoundText::SoundText(const Vocabulary& vocabulary, const DataNode& text, double step)
    : vocabulary(vocabulary)
    , rhythm{step} {
    for (const DataNode& line : text.children())
        if (!readSetting(line)) readStaff(line);
}

bool SoundText::readSetting(const DataNode& line) {
    const std::string& what = line.word(0);
    if (what == "loud")
        loud = line.number(1);
    else if (what == "loop")
        loops = true;
    else if (what == "takes")
        takes = numbersOf(line);
    else if (what == "tempo")
        readTempo(line);
    else if (what == "chords")
        readChords(line);
    else if (Manner().read(line))
        manners.push_back(&line);
    else
        return false;
    return true;
}

void SoundText::readTempo(const DataNode& line) {
    rhythm.beat = int(line.number(2, "how many words a beat takes"));
    rhythm.bar = rhythm.beat * int(line.number(3, "how many beats a bar has"));
    if (line.number(1) <= 0 || rhythm.beat < 1 || rhythm.bar < 1) line.fail("numbers above 0");
    // At 100 beats a minute with 3 words a beat, a word takes 60 / 100 / 3 = 0.2 seconds.
    rhythm.step = 60 / line.number(1) / rhythm.beat;
}

// A word is a bar, or several chords in a bar, as in "F_G".
void SoundText::readChords(const DataNode& line) {
    if (rhythm.bar == 0) line.fail("a tempo before the chords");
    std::vector<Word> bars = vocabulary.wordsOf(line, 1);
    for (const DataNode& below : line.children())
        std::ranges::copy(vocabulary.wordsOf(below), std::back_inserter(bars));

    for (const Word& bar : bars) {
        const std::vector<std::string_view> symbols = split(bar.text, '_');
        for (int i = 0; i < rhythm.bar; ++i) {
            // Multiplying before dividing keeps the whole-number division from giving 0 each time:
            // with 12 words and three symbols, word 7 gets 7 * 3 / 12 = 1, the second symbol.
            const std::string_view symbol = symbols[i * symbols.size() / rhythm.bar];
            const std::optional<Chord> chord = readChord(symbol);
            if (!chord) bar.line->fail("a chord such as C or Am, not " + std::string(symbol));
            rhythm.chords.push_back(*chord);
        }
    }
}

void SoundText::readStaff(const DataNode& line) {
    // The staff gets its own copy of the manners, so those it adds don't reach the staves below.
    const Staff staff(line, vocabulary, rhythm, manners);
    StaffNotes played(staff, rhythm);
    words = std::max(words, played.end);
    std::ranges::move(played.notes, std::back_inserter(notes));
}
