/*
 * Reads one line of notes, with the lines below it, into everything needed to play it. The player
 * is found first, then words and settings are gathered, and only then are the manners applied and
 * the words repeated. The staff refers to the line and the vocabulary without owning them, so both
 * must outlive it.
 */
#include "tools/packer/sound/Staff.h"

#include <algorithm>

Staff::Staff(const DataNode& line, const Vocabulary& vocabulary, const Rhythm& rhythm,
             std::vector<const DataNode*> manners)
    : line(line)
    , manners(std::move(manners))
    , words(vocabulary.wordsOf(line, 1))
    , stretches{{0, int(rhythm.chords.size())}} {
    // Has to come before the manners are read below, since it replaces `manner` with the
    // instrument's.
    findPlayer(vocabulary);
    int repeats = 1;
    for (const DataNode& below : line.children()) {
        if (below.word(0) == "repeat")
            repeats = int(below.number(1));
        else
            read(below, vocabulary, rhythm);
    }
    // `this->` is needed: the plain name is the parameter, which was moved from, and lacks what
    // read has added.
    for (const DataNode* each : this->manners) manner.read(*each);
    // True for an empty list too, so a staff has at least one word that is not a bar line.
    if (std::ranges::all_of(words, [](const Word& word) { return word.text == "|"; }))
        line.fail("notes");

    const std::vector<Word> once = words;
    for (int i = 1; i < repeats; ++i) words.insert(words.end(), once.begin(), once.end());
}

void Staff::findPlayer(const Vocabulary& vocabulary) {
    const std::string& player = line.word(0);
    if (const auto found = vocabulary.instruments.find(player);
        found != vocabulary.instruments.end()) {
        instrument = &found->second;
        manner = instrument->manner;
    } else if (const auto found = vocabulary.gestures.find(player);
               found != vocabulary.gestures.end()) {
        gesture = &found->second;
    } else {
        line.fail("an instrument, a gesture or a setting, not " + player);
    }
}

// More of its words, or a setting.
void Staff::read(const DataNode& below, const Vocabulary& vocabulary, const Rhythm& rhythm) {
    const std::string& what = below.word(0);
    if (what == "swell")
        swell = numbersOf(below);
    else if (what == "steps")
        whiteKeys = int(below.number(1));
    else if (what == "bars")
        readBars(below, rhythm);
    else if (Manner().read(below))
        manners.push_back(&below);
    else
        std::ranges::copy(vocabulary.wordsOf(below), std::back_inserter(words));
}

// "bars 1 8 17 24" are the first eight bars and another eight.
void Staff::readBars(const DataNode& below, const Rhythm& rhythm) {
    // With 8 words a bar, "3 4" becomes 2 and 4, and so the words from 16 up to 32.
    std::vector<double> bounds = numbersOf(below);
    for (std::size_t i = 0; i < bounds.size(); i += 2) --bounds[i];
    if (bounds.size() % 2 != 0 || !std::ranges::is_sorted(bounds) || bounds.front() < 0 ||
        rhythm.chords.empty() || rhythm.bar * bounds.back() > double(rhythm.chords.size()))
        below.fail("the first and the last bar, within the chords");
    // Drops the stretch over all chords that the constructor began with.
    stretches.clear();
    for (std::size_t i = 0; i < bounds.size(); i += 2)
        stretches.emplace_back(rhythm.bar * bounds[i], rhythm.bar * bounds[i + 1]);
}

// The first number is always asked for, so the result is never empty and its front may be used.
std::vector<double> numbersOf(const DataNode& line) {
    std::vector<double> numbers{line.number(1)};
    for (std::size_t i = 2; i < line.size(); ++i) numbers.push_back(line.number(i));
    return numbers;
}
