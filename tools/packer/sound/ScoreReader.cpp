/*
 * Goes through the lines of a text from top to bottom and sorts them by their first word.
 * Instruments, tunes and gestures go into the vocabulary, which stays with the reader from one
 * text to the next; music and effects become scores. The notes themselves are worked out by
 * SoundText, which is given the vocabulary as it stands at that line, so the order of lines
 * matters.
 */
#include "tools/packer/sound/ScoreReader.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace {

// Seconds that a word takes; the first line of a sound gives them in milliseconds.
double stepOf(const DataNode& line, std::size_t index) {
    // Without a number a word takes a tenth of a second; 80 gives 0.08.
    return line.has(index) ? line.number(index, "milliseconds for a word") / 1000 : 0.1;
}

Score toScore(const DataNode& line, std::string name, bool isMusic, const SoundText& sound) {
    // The score keeps the address of the line, so the text has to outlive it. The notes are
    // copied, so takes can be changed one by one.
    return {&line, std::move(name), isMusic, sound.loops, sound.length(), sound.loud, sound.notes};
}

// A name such as "heroStepNormal1..6" stands for six takes of one phrase, each a little different.
std::vector<Score> readEffect(const Vocabulary& vocabulary, const DataNode& line) {
    const std::string& name = line.word(0);
    const SoundText sound(vocabulary, line, stepOf(line, 1));
    const std::size_t dots = name.find("..");
    if (dots == name.npos) return {toScore(line, "SFX_" + name, false, sound)};

    // Steps back from the dots over the digits. In "heroStepNormal1..6" the dots are at 15 and the
    // digits begin at 14; atoi stops at the first dot, so the takes go from 1 to 6.
    const std::size_t digits = name.find_last_not_of("0123456789", dots - 1) + 1;
    const int first = std::atoi(&name[digits]), last = std::atoi(&name[dots + 2]);
    // A family has at least two takes, numbered upwards within 1 to 99.
    if (first < 1 || last <= first || last > 99) line.fail("a family such as step1..6");

    std::vector<Score> takes;
    for (int i = first; i <= last; ++i) {
        Score& take = takes.emplace_back(
            toScore(line, "SFX_" + name.substr(0, digits) + std::to_string(i), false, sound));
        // The changes are used in turn and begin again when they run out: with three of them, take
        // 4 gets the first. There must be at least one, since the remainder divides by their
        // number.
        const double change = sound.takes[std::size_t(i - first) % sound.takes.size()];
        // Each point of a glide moves by the same amount, so its shape stays.
        for (Note& note : take.notes)
            for (double& pitch : note.pitches) pitch += change;
    }
    return takes;
}

} // namespace

std::vector<Score> ScoreReader::read(const DataNode& file) {
    std::vector<Score> scores;
    for (const DataNode& line : file.children()) {
        // A first word that is none of these kinds is taken as the name of an effect.
        const std::string& kind = line.word(0);
        if (kind == "instrument")
            introduceInstrument(line);
        else if (kind == "tune")
            introduceTune(line);
        else if (kind == "gesture")
            introduceGesture(line);
        else if (kind == "music")
            scores.push_back(toScore(line, "Mus_" + line.word(1, "its name"), true,
                                     SoundText(vocabulary, line, 0)));
        else
            std::ranges::move(readEffect(vocabulary, line), std::back_inserter(scores));
    }
    return scores;
}

void ScoreReader::introduceInstrument(const DataNode& line) {
    Instrument instrument{.line = line, .preset = line.word(2, "a preset of the sound font")};
    std::string_view home = line.word(3, "its own pitch, such as c5 or 36");
    // The pitch may be a number or a note. A word that is neither gives 0, which the next line
    // refuses.
    instrument.home = line.isNumber(3) ? line.number(3) : takeNote(home).value_or(0);
    if (instrument.home <= 0) line.fail("its own pitch, such as c5 or 36");
    instrument.manner.loud = line.number(4, "how loud it is");
    for (const DataNode& below : line.children())
        if (!instrument.manner.read(below)) below.fail("how the instrument is played");
    // Entered when all its lines are read; an instrument of the same name is replaced.
    vocabulary.instruments[line.word(1)] = std::move(instrument);
}

void ScoreReader::introduceGesture(const DataNode& line) {
    // Read before the name is entered, so the vocabulary still holds what came before this line.
    // The milliseconds are the third word here, after the kind and the name.
    const SoundText sound(vocabulary, line, stepOf(line, 2));
    std::vector<Note>& notes = vocabulary.gestures[line.word(1, "its name")];
    notes = sound.notes;
    // A gesture has no score to carry its loudness, so each of its notes takes it along.
    for (Note& note : notes) note.manner.loud *= sound.loud;
}

void ScoreReader::introduceTune(const DataNode& line) {
    std::vector<std::string>& tune = vocabulary.tunes[line.word(1, "its name")];
    // Skips the kind and the name, and replaces an earlier tune of that name. The lines below add
    // their words in order, so a long tune can be spread over several.
    tune.assign(line.tokens().begin() + 2, line.tokens().end());
    for (const DataNode& below : line.children())
        tune.insert(tune.end(), below.tokens().begin(), below.tokens().end());
}
