#include "tools/packer/sound/Score.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>
#include <utility>

namespace {

constexpr double usualStep = 0.1; // seconds that a word takes

// Small changes that keep the numbered takes of one phrase from sounding like a machine.
const std::vector<double> usualTakes = {0, 2, -1, 1, -2, 3, -3, 1.5};

std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

bool take(std::string_view& text, char letter) {
    if (!text.starts_with(letter)) return false;
    text.remove_prefix(1);
    return true;
}

bool takeLast(std::string_view& text, char letter) {
    if (!text.ends_with(letter)) return false;
    text.remove_suffix(1);
    return true;
}

// Between 1 and 9; 0 when the text begins with none.
int takeDigit(std::string_view& text) {
    if (text.empty() || text.front() < '1' || text.front() > '9') return 0;
    const int digit = text.front() - '0';
    text.remove_prefix(1);
    return digit;
}

// A letter with "s" for sharp or "b" for flat, as in "c", "fs" and "eb", moved by some white keys:
// its semitones above c.
std::optional<int> takeLetter(std::string_view& text, int moved = 0) {
    constexpr std::string_view letters = "cdefgab";
    constexpr std::array<int, 7> whiteKeys = {0, 2, 4, 5, 7, 9, 11};
    const std::size_t letter = text.empty() ? text.npos : letters.find(text.front());
    if (letter == text.npos) return std::nullopt;
    text.remove_prefix(1);

    const int place = int(letter) + moved;
    const int octave = int(std::floor(place / 7.0));
    const int accidental = take(text, 's') ? 1 : take(text, 'b') ? -1 : 0;
    return 12 * octave + whiteKeys[std::size_t(place - 7 * octave)] + accidental;
}

// What is left of a word must be a number of semitones, such as "+3", or nothing.
std::optional<double> takeSemitones(std::string_view text) {
    if (text.empty()) return 0;
    if (!take(text, '+') && text.front() != '-') return std::nullopt;
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

// Semitones above c, the root first.
using Chord = std::vector<int>;

std::optional<Chord> readChord(std::string symbol) {
    static const std::map<std::string_view, Chord> kinds = {
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}},  {"m7", {0, 3, 7, 10}},
        {"j7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}}, {"m6", {0, 3, 7, 9}},  {"2", {0, 2, 7}},
        {"4", {0, 5, 7}},      {"5", {0, 7}},       {"dim", {0, 3, 6, 9}}, {"aug", {0, 4, 8}},
    };
    if (!symbol.empty()) symbol[0] = char(std::tolower(symbol[0]));
    std::string_view rest = symbol;
    const std::optional<int> root = takeLetter(rest);
    const auto kind = kinds.find(rest);
    if (!root || kind == kinds.end()) return std::nullopt;

    Chord chord = kind->second;
    for (int& tone : chord) tone += *root;
    return chord;
}

// The lowest pitch from `home` up that is a whole number of octaves from a tone.
double upFrom(double home, int tone) {
    return tone + 12 * std::ceil((home - tone) / 12);
}

// The tones of a chord, counted from `home` up.
double chordTone(const Chord& chord, double home, int number) {
    std::vector<double> tones;
    for (const int tone : chord) tones.push_back(upFrom(home, tone));
    std::ranges::sort(tones);
    const int count = int(tones.size());
    return tones[std::size_t((number - 1) % count)] + 12 * ((number - 1) / count);
}

// 0 for anything but a whole number.
int toInt(std::string_view text) {
    int number = 0;
    const char* const last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, number);
    return error == std::errc() && end == last ? number : 0;
}

// Seconds that a word takes, given in milliseconds at the end of a sound's first line.
double stepOf(const DataNode& line, std::size_t index) {
    return line.has(index) ? line.number(index, "milliseconds for a word") / 1000 : usualStep;
}

std::vector<double> numbersOf(const DataNode& line) {
    std::vector<double> numbers{line.number(1)};
    for (std::size_t i = 2; i < line.size(); ++i) numbers.push_back(line.number(i));
    return numbers;
}

// Whether the line says how to play, and not what.
bool readManner(Manner& manner, const DataNode& line) {
    const std::string& what = line.word(0);
    if (what == "loud")
        manner.loudness *= line.number(1);
    else if (what == "pitch")
        manner.pitch += line.number(1);
    else if (what == "bright")
        manner.bright += line.number(1);
    else if (what == "pan")
        manner.pan = line.number(1);
    else if (what == "echo")
        manner.echo = line.number(1);
    else if (what == "touch")
        manner.touch = line.number(1);
    else if (what == "attack")
        manner.attack = line.number(1) / 1000;
    else if (what == "ring")
        manner.ring = line.number(1) / 1000;
    else if (what == "vibrato") {
        manner.vibratoDepth = line.number(1, "how many semitones");
        manner.vibratoSpeed = line.number(2, "how often a second");
    } else
        return false;
    return true;
}

// The stretch of a curve between two places, which count from 0 to 1.
std::vector<double> stretch(const std::vector<double>& curve, double from, double to) {
    constexpr int pieces = 8;
    if (curve.size() < 2) return curve;
    std::vector<double> points;
    for (int i = 0; i <= pieces; ++i)
        points.push_back(pointAlong(curve, std::lerp(from, to, double(i) / pieces)));
    return points;
}

// A word of a part, with the line that an error in it names.
struct Word {
    std::string_view text;
    const DataNode* line;
};

} // namespace

double pointAlong(const std::vector<double>& curve, double place) {
    const double point = std::clamp(place, 0.0, 1.0) * double(curve.size() - 1);
    const std::size_t before = std::size_t(point);
    const std::size_t after = std::min(before + 1, curve.size() - 1);
    return std::lerp(curve[before], curve[after], point - double(before));
}

// A line of notes with all that is said about it.
struct Songbook::Part {
    const Instrument* instrument = nullptr; // or else
    const std::vector<Note>* gesture = nullptr;
    Manner manner;
    std::vector<double> swell = {1};
    std::vector<Word> words;
    int whiteKeys = 0;          // by which its notes are moved within the scale
    double wait = 0;            // words before it begins
    std::vector<double> bounds; // the words between which it plays, in pairs; all without any
};

// One sound while it is being read. A setting holds for the lines below it.
class Songbook::Sheet {
public:
    Sheet(const Songbook& book, const DataNode& text, double step)
        : book(book)
        , step(step) {
        for (const DataNode& line : text.children())
            if (!readSetting(line)) perform(readPart(line), line);
    }

    double length() const { return words * step; }

    std::vector<Note> notes;
    std::vector<double> takes = usualTakes;
    double loudness = 1;
    bool loops = false;

private:
    bool readSetting(const DataNode& line);
    void readChords(const DataNode& line);
    Part readPart(const DataNode& line) const;
    void addWords(std::vector<Word>& words, const DataNode& line, std::size_t first) const;
    std::vector<double> readBounds(const DataNode& line) const;

    void perform(const Part& part, const DataNode& line);
    double playOnce(const Part& part, double at);
    std::size_t playWord(const Part& part, const Word& word, double at);
    void playTone(const Part& part, std::vector<double> pitches, double at, double length,
                  double strength);
    std::vector<double> readPitches(const Part& part, const Word& word, std::string_view tone,
                                    double at) const;
    std::optional<double> readPitch(const Part& part, std::string_view text, double at) const;

    const Songbook& book;
    double step;      // seconds that a word takes
    int beat = 0;     // words that a beat takes; 0 in a sound without bars
    int bar = 0;      // words that a bar takes
    double words = 0; // that the whole sound takes
    std::vector<const DataNode*> manners;
    std::vector<Chord> chords; // one for each word
};

bool Songbook::Sheet::readSetting(const DataNode& line) {
    const std::string& what = line.word(0);
    Manner trial;
    if (what == "loud")
        loudness = line.number(1);
    else if (what == "loop")
        loops = true;
    else if (what == "takes")
        takes = numbersOf(line);
    else if (what == "chords")
        readChords(line);
    else if (what == "tempo") {
        beat = int(line.number(2, "how many words a beat takes"));
        bar = beat * int(line.number(3, "how many beats a bar has"));
        if (line.number(1) <= 0 || beat < 1 || bar < 1) line.fail("numbers above 0");
        step = 60 / line.number(1) / beat;
    } else if (readManner(trial, line))
        manners.push_back(&line);
    else
        return false;
    return true;
}

void Songbook::Sheet::readChords(const DataNode& line) {
    if (bar == 0) line.fail("a tempo before the chords");
    std::vector<Word> symbols;
    addWords(symbols, line, 1);
    for (const DataNode& below : line.children()) addWords(symbols, below, 0);

    for (const Word& word : symbols) {
        const std::vector<std::string_view> parts = split(word.text, '_');
        for (int i = 0; i < bar; ++i) {
            const std::string symbol(parts[std::size_t(i) * parts.size() / std::size_t(bar)]);
            const std::optional<Chord> chord = readChord(symbol);
            if (!chord) word.line->fail("a chord such as Am, not " + symbol);
            chords.push_back(*chord);
        }
    }
}

Songbook::Part Songbook::Sheet::readPart(const DataNode& line) const {
    Part part;
    if (const auto instrument = book.instruments.find(line.word(0));
        instrument != book.instruments.end()) {
        part.instrument = &instrument->second;
        part.manner = instrument->second.manner;
    } else if (const auto gesture = book.gestures.find(line.word(0));
               gesture != book.gestures.end()) {
        part.gesture = &gesture->second;
    } else {
        line.fail("an instrument, a gesture or a setting, not " + line.word(0));
    }
    for (const DataNode* manner : manners) readManner(part.manner, *manner);

    int repeats = 1;
    addWords(part.words, line, 1);
    for (const DataNode& below : line.children()) {
        const std::string& what = below.word(0);
        if (what == "swell")
            part.swell = numbersOf(below);
        else if (what == "steps")
            part.whiteKeys = int(below.number(1));
        else if (what == "wait")
            part.wait = below.number(1);
        else if (what == "repeat")
            repeats = int(below.number(1));
        else if (what == "bars")
            part.bounds = readBounds(below);
        else if (!readManner(part.manner, below))
            addWords(part.words, below, 0);
    }
    if (std::ranges::all_of(part.words, [](const Word& word) { return word.text == "|"; }))
        line.fail("notes");
    const std::vector<Word> once = part.words;
    while (--repeats > 0) part.words.insert(part.words.end(), once.begin(), once.end());
    return part;
}

// "bars 1 8 17 24" are the first eight bars and another eight.
std::vector<double> Songbook::Sheet::readBounds(const DataNode& line) const {
    std::vector<double> bounds = numbersOf(line);
    for (std::size_t i = 0; i < bounds.size(); ++i) {
        if (i % 2 == 0) bounds[i] -= 1;
        bounds[i] *= bar;
    }
    if (bounds.size() % 2 != 0 || !std::ranges::is_sorted(bounds) || bounds.front() < 0 ||
        bounds.back() > double(chords.size()))
        line.fail("the first and the last bar, within the chords");
    return bounds;
}

// A tune stands for its own words.
void Songbook::Sheet::addWords(std::vector<Word>& words, const DataNode& line,
                               std::size_t first) const {
    for (std::size_t i = first; i < line.size(); ++i) {
        const auto tune = book.tunes.find(line.tokens()[i]);
        if (tune == book.tunes.end())
            words.push_back({line.tokens()[i], &line});
        else
            for (const std::string& word : tune->second) words.push_back({word, &line});
    }
}

// A line that is shorter than its stretch of the music begins again, so an accompaniment is written
// only once.
void Songbook::Sheet::perform(const Part& part, const DataNode& line) {
    const std::size_t first = notes.size();
    const double whole = double(chords.size());
    std::vector<double> bounds = part.bounds;
    if (bounds.empty()) bounds = {0, whole};
    double end = 0;
    for (std::size_t i = 0; i + 1 < bounds.size(); i += 2) {
        end = playOnce(part, bounds[i] + part.wait);
        while (end < bounds[i + 1]) end = playOnce(part, end);
        if (whole > 0 && end > bounds[i + 1]) line.fail("notes that end with the music");
    }
    words = std::max(words, end);

    if (part.gesture) return;
    const double from = (bounds.front() + part.wait) * step, length = end * step - from;
    for (std::size_t i = first; i < notes.size(); ++i) {
        Note& note = notes[i];
        const double place = (note.start - from) / length;
        note.swell = stretch(part.swell, place, place + note.length / length);
        note.length = note.length * part.manner.touch + part.manner.ring;
    }
}

// Plays the part's words from one word of the sound on, and gives where they end.
double Songbook::Sheet::playOnce(const Part& part, double at) {
    std::size_t held = notes.size(); // the first of the notes that "-" makes longer
    for (const Word& word : part.words) {
        if (word.text == "|") {
            if (bar == 0 || std::fmod(at, bar) != 0)
                word.line->fail("bars of " + std::to_string(bar) + " words");
            continue;
        }
        if (word.text == ".")
            held = notes.size();
        else if (word.text != "-")
            held = playWord(part, word, at);
        else if (held == notes.size())
            word.line->fail("a note before -");
        else if (part.instrument)
            for (std::size_t i = held; i < notes.size(); ++i) notes[i].length += step;
        ++at;
    }
    return at;
}

// Gives the first of the notes that the word ends with.
std::size_t Songbook::Sheet::playWord(const Part& part, const Word& word, double at) {
    std::string_view text = word.text;
    double strength = 1;
    if (beat != 0 && std::fmod(at, beat) != 0) strength = 0.9;
    if (takeLast(text, '!')) strength = 1.25;
    if (takeLast(text, '?')) strength = 0.7;

    int times = 1;
    if (const std::size_t star = text.find('*'); star != text.npos) {
        times = toInt(text.substr(star + 1));
        if (times < 1 || times > 99)
            word.line->fail("how many times after the * in " + std::string(word.text));
        text = text.substr(0, star);
    }

    const std::vector<std::string_view> beats = split(text, '_');
    const int count = times * int(beats.size());
    std::size_t last = notes.size();
    for (int i = 0; i < count; ++i) {
        last = notes.size();
        for (const std::string_view tone : split(beats[std::size_t(i) % beats.size()], '/'))
            playTone(part, readPitches(part, word, tone, at), at + double(i) / count, 1.0 / count,
                     strength);
    }
    return last;
}

void Songbook::Sheet::playTone(const Part& part, std::vector<double> pitches, double at,
                               double length, double strength) {
    if (part.instrument) {
        notes.push_back({part.instrument,
                         at * step,
                         length * step,
                         strength,
                         std::move(pitches),
                         {1},
                         part.manner});
        return;
    }
    for (Note note : *part.gesture) {
        note.start += at * step;
        note.strength *= strength;
        note.manner.loudness *= part.manner.loudness;
        for (double& pitch : note.pitches) pitch += pitches.front();
        notes.push_back(std::move(note));
    }
}

std::vector<double> Songbook::Sheet::readPitches(const Part& part, const Word& word,
                                                 std::string_view tone, double at) const {
    std::vector<double> pitches;
    for (const std::string_view text : split(tone, '>')) {
        const std::optional<double> pitch = readPitch(part, text, at);
        if (!pitch) word.line->fail("a note, not " + std::string(word.text));
        pitches.push_back(*pitch + part.manner.pitch);
    }
    return pitches;
}

// "x" is the instrument's own pitch, "r" the root of the chord, a digit one of the chord's tones
// and "c5" the note of that name; semitones may follow, as in "x-3".
std::optional<double> Songbook::Sheet::readPitch(const Part& part, std::string_view text,
                                                 double at) const {
    const double home = part.instrument ? part.instrument->home : 0;
    const Chord* chord = at < double(chords.size()) ? &chords[std::size_t(at)] : nullptr;
    double pitch = 0;
    if (take(text, 'x'))
        pitch = home;
    else if (part.gesture)
        return std::nullopt;
    else if (chord && take(text, 'r'))
        pitch = upFrom(home, chord->front());
    else if (const int number = chord ? takeDigit(text) : 0)
        pitch = chordTone(*chord, home, number);
    else {
        const std::optional<int> letter = takeLetter(text, part.whiteKeys);
        const int octave = takeDigit(text);
        if (!letter || octave == 0) return std::nullopt;
        pitch = *letter + 12 * (octave + 1);
    }
    const std::optional<double> semitones = takeSemitones(text);
    if (!semitones) return std::nullopt;
    return pitch + *semitones;
}

std::vector<Score> Songbook::read(const DataNode& file) {
    std::vector<Score> scores;
    for (const DataNode& line : file.children()) {
        const std::string& kind = line.word(0);
        if (kind == "instrument")
            introduceInstrument(line);
        else if (kind == "gesture")
            gestures[line.word(1, "its name")] = Sheet(*this, line, stepOf(line, 2)).notes;
        else if (kind == "tune")
            introduceTune(line);
        else if (kind == "music")
            scores.push_back(readMusic(line));
        else
            std::ranges::move(readEffects(line), std::back_inserter(scores));
    }
    return scores;
}

void Songbook::introduceInstrument(const DataNode& line) {
    Instrument instrument{line, line.word(2, "a preset of the sound font")};
    if (line.has(3)) {
        std::string_view name = line.tokens()[3];
        const std::optional<int> letter = takeLetter(name);
        const int octave = takeDigit(name);
        instrument.home = letter && octave ? *letter + 12 * (octave + 1)
                                           : line.number(3, "its own pitch, such as c5 or 36");
    }
    if (line.has(4)) instrument.manner.loudness = line.number(4, "how loud it is");
    for (const DataNode& below : line.children())
        if (!readManner(instrument.manner, below)) below.fail("how the instrument is played");
    instruments[line.word(1)] = std::move(instrument);
}

void Songbook::introduceTune(const DataNode& line) {
    std::vector<std::string>& tune = tunes[line.word(1, "its name")];
    tune.assign(line.tokens().begin() + 2, line.tokens().end());
    for (const DataNode& below : line.children())
        tune.insert(tune.end(), below.tokens().begin(), below.tokens().end());
}

Score Songbook::readMusic(const DataNode& line) const {
    Sheet sheet(*this, line, usualStep);
    return {"Mus_" + line.word(1, "its name"),
            true,
            sheet.loops,
            sheet.length(),
            sheet.loudness,
            sheet.notes};
}

// A name such as "heroStepNormal1..6" stands for six takes of one phrase.
std::vector<Score> Songbook::readEffects(const DataNode& line) const {
    const std::string& name = line.word(0);
    const Sheet sheet(*this, line, stepOf(line, 1));
    const Score score{"SFX_" + name,  false,          sheet.loops,
                      sheet.length(), sheet.loudness, sheet.notes};
    const std::size_t dots = name.find("..");
    if (dots == name.npos) return {score};

    const std::size_t digits = name.find_last_not_of("0123456789", dots - 1) + 1;
    const std::string family = name.substr(0, digits);
    const int first = toInt(name.substr(digits, dots - digits)),
              last = toInt(name.substr(dots + 2));
    if (first < 1 || last <= first || last > 99) line.fail("a family such as step1..6");

    std::vector<Score> takes;
    for (int i = first; i <= last; ++i) {
        Score& take = takes.emplace_back(score);
        take.name = "SFX_" + family + std::to_string(i);
        const double change = sheet.takes[std::size_t(i - first) % sheet.takes.size()];
        for (Note& note : take.notes)
            for (double& pitch : note.pitches) pitch += change;
    }
    return takes;
}
