/*
 * Turns the text of one sound into notes timed in seconds. The constructor takes the lines from
 * top to bottom: a setting changes what later lines see, and any other line is read into a Part
 * and performed at once. Performing goes from the part to its words and from a word to its tones,
 * and the notes are appended to `notes`. Positions are counted in words until playTone multiplies
 * them by `step`, so the tempo must be known before the first line of notes. Swell and final
 * lengths are filled in afterwards, when the part's end is known.
 */
#include "tools/packer/sound/Sheet.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

namespace {

// Gives at least one part, even for an empty text, so callers may divide by the count or use the
// first part. Neighbouring separators give an empty part between them: "a__b" becomes "a", "" and
// "b". The parts are views into the caller's text and must not outlive it.
std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::vector<double> numbersOf(const DataNode& line) {
    std::vector<double> numbers{line.number(1)};
    for (std::size_t i = 2; i < line.size(); ++i) numbers.push_back(line.number(i));
    return numbers;
}

// The stretch of a curve between two places, which count from 0 to 1.
std::vector<double> stretch(const std::vector<double>& curve, double from, double to) {
    constexpr int pieces = 8;
    // A single value is a constant, which needs no points in between.
    if (curve.size() < 2) return curve;
    std::vector<double> points;
    for (int i = 0; i <= pieces; ++i)
        points.push_back(pointAlong(curve, std::lerp(from, to, double(i) / pieces)));
    return points;
}

} // namespace

// The text is a view into a line or into a tune of the cast, so both must stay in place while the
// word is used.
struct Sheet::Word {
    std::string_view text;
    const DataNode* line; // which an error in the word names
};

// A line of notes with all that is said about it.
struct Sheet::Part {
    const DataNode* line = nullptr;
    const Instrument* instrument = nullptr; // or else
    const std::vector<Note>* gesture = nullptr;
    // Kept as lines, not only as the finished manner, because each note of a gesture has a manner
    // of its own that they are read into.
    std::vector<const DataNode*> manners;
    Manner manner;
    std::vector<double> swell = {1};
    std::vector<Word> words;
    int whiteKeys = 0;          // by which its notes are moved within the scale
    double wait = 0;            // words before it begins
    // Counted from 0, each end exclusive. Empty means from the beginning to the end of the chords.
    std::vector<double> bounds; // the words between which it plays, in pairs
};

Sheet::Sheet(const Cast& cast, const DataNode& text, double step)
    : takes{0, 2, -1, 1, -2, 3, -3, 1.5}
    , cast(cast)
    , step(step) {
    for (const DataNode& line : text.children())
        if (!readSetting(line)) perform(readPart(line));
}

// False means that the line holds notes. A manner is tried on a temporary only to learn whether
// the line is one; the line itself is remembered and read again for each later part.
bool Sheet::readSetting(const DataNode& line) {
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

void Sheet::readTempo(const DataNode& line) {
    beat = int(line.number(2, "how many words a beat takes"));
    bar = beat * int(line.number(3, "how many beats a bar has"));
    if (line.number(1) <= 0 || beat < 1 || bar < 1) line.fail("numbers above 0");
    // At 120 beats a minute with 2 words a beat, a word takes 60 / 120 / 2 = 0.25 seconds. The
    // check above keeps both divisors from being 0, also when a fraction such as 0.5 words was cut
    // to 0.
    step = 60 / line.number(1) / beat;
}

// A word is a bar, or several chords in a bar, as in "F_G".
void Sheet::readChords(const DataNode& line) {
    if (bar == 0) line.fail("a tempo before the chords");
    std::vector<Word> bars;
    // The first word of this line is the setting's name; the lines below hold nothing but chords.
    addWords(bars, line, 1);
    for (const DataNode& below : line.children()) addWords(bars, below, 0);

    for (const Word& word : bars) {
        const std::vector<std::string_view> symbols = split(word.text, '_');
        for (int i = 0; i < bar; ++i) {
            // Spreads the symbols over the words of the bar. With 8 words, "F_G" gives F to words
            // 0 to 3 and G to 4 to 7; three symbols get 3, 3 and 2 words.
            const std::string symbol(symbols[std::size_t(i) * symbols.size() / std::size_t(bar)]);
            const std::optional<Chord> chord = readChord(symbol);
            if (!chord) word.line->fail("a chord such as Am, not " + symbol);
            chords.push_back(*chord);
        }
    }
}

// Finds who plays, then gathers words and settings from the lines below. An instrument wins over a
// gesture of the same name.
Sheet::Part Sheet::readPart(const DataNode& line) const {
    Part part{.line = &line, .manners = manners};
    const std::string& player = line.word(0);
    if (const auto found = cast.instruments.find(player); found != cast.instruments.end()) {
        part.instrument = &found->second;
        part.manner = found->second.manner;
    } else if (const auto found = cast.gestures.find(player); found != cast.gestures.end()) {
        part.gesture = &found->second;
    } else {
        line.fail("an instrument, a gesture or a setting, not " + player);
    }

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
            part.bounds = readBars(below);
        else if (Manner().read(below))
            part.manners.push_back(&below);
        else
            addWords(part.words, below, 0);
    }
    // Read only now, so that they come after the instrument's own manner: first the settings above
    // the part, then those below its line.
    for (const DataNode* manner : part.manners) part.manner.read(*manner);
    // This is also true of no words at all. Such a part would take no time, and the loop in
    // perform that repeats it up to the end of the bars would never finish.
    if (std::ranges::all_of(part.words, [](const Word& word) { return word.text == "|"; }))
        line.fail("notes");

    // A copy, since a vector can't be given a range of itself to insert. Repeating after all lines
    // are read makes the place of "repeat" among them irrelevant.
    const std::vector<Word> once = part.words;
    for (int i = 1; i < repeats; ++i) part.words.insert(part.words.end(), once.begin(), once.end());
    return part;
}

// "bars 1 8 17 24" are the first eight bars and another eight.
std::vector<double> Sheet::readBars(const DataNode& line) const {
    std::vector<double> bounds = numbersOf(line);
    // Bars count from 1 and the last one is included, so only the first of each pair is lowered.
    // With 4 words a bar, "1 8 17 24" becomes 0, 32, 64, 96.
    for (std::size_t i = 0; i < bounds.size(); ++i) {
        if (i % 2 == 0) bounds[i] -= 1;
        bounds[i] *= bar;
    }
    // Sorted bounds keep the stretches in order and apart, though one may begin where another
    // ends.
    if (bounds.size() % 2 != 0 || !std::ranges::is_sorted(bounds) || bounds.front() < 0 ||
        bounds.back() > double(chords.size()))
        line.fail("the first and the last bar, within the chords");
    return bounds;
}

// A tune stands for its own words.
void Sheet::addWords(std::vector<Word>& words, const DataNode& line, std::size_t first) const {
    for (std::size_t i = first; i < line.size(); ++i) {
        const std::string& text = line.tokens()[i];
        // The words of a tune are taken as they are, so a tune's name within a tune isn't
        // replaced. Errors in them name the line that uses the tune.
        if (const auto tune = cast.tunes.find(text); tune != cast.tunes.end())
            for (const std::string& word : tune->second) words.push_back({word, &line});
        else
            words.push_back({text, &line});
    }
}

// In music a line that ends early begins again, so an accompaniment is written only once.
void Sheet::perform(const Part& part) {
    if (step <= 0) part.line->fail("a tempo before the notes");
    // Notes before this index belong to earlier parts and must keep their swell and length.
    const std::size_t first = notes.size();
    std::vector<double> bounds = part.bounds;
    // Without chords both bounds are 0, so the part is played once and may end anywhere.
    if (bounds.empty()) bounds = {0, double(chords.size())};
    double end = 0;
    for (std::size_t i = 0; i < bounds.size(); i += 2) {
        // The wait comes once in each stretch, before the first playing. In 32 words, a line of 8
        // that waits 8 begins at 8, 16 and 24.
        end = playOnce(part, bounds[i] + part.wait);
        while (end < bounds[i + 1]) end = playOnce(part, end);
        if (!chords.empty() && end > bounds[i + 1]) part.line->fail("notes that end with the bars");
    }
    words = std::max(words, end);

    // Only now is it known how long each note is held, and where in its line it stands.
    const double from = (bounds.front() + part.wait) * step, length = end * step - from;
    for (std::size_t i = first; i < notes.size(); ++i) {
        Note& note = notes[i];
        // From 0 where the part begins to 1 where it ends, across all its stretches. In a part of
        // 8 seconds, a note at 4 that lasts 2 covers 0.5 to 0.75.
        const double place = (note.start - from) / length;
        if (part.gesture) {
            // A gesture's note takes only the loudness at its start and keeps its own swell and
            // length.
            note.manner.loud *= pointAlong(part.swell, place);
            continue;
        }
        // Must come before the length is changed below, as the swell follows the time the note is
        // held in the text.
        note.swell = stretch(part.swell, place, place + note.length / length);
        // Touch scales the held time and ring adds milliseconds: 0.5 seconds with touch 0.8 and
        // ring 100 stay 0.5.
        note.length = note.length * part.manner.touch + part.manner.ring / 1000;
    }
}

// Plays the part's words from one word of the sound on, and gives where they end.
double Sheet::playOnce(const Part& part, double at) {
    // When this equals the number of notes there is nothing to lengthen, as at the start of each
    // playing and after a rest.
    std::size_t held = notes.size(); // the first of the notes that "-" makes longer
    for (const Word& word : part.words) {
        if (word.text == "|") {
            // A bar line takes no time; it only checks that the words so far, counted from the
            // start of the sound, fill whole bars.
            if (bar == 0 || std::fmod(at, bar) != 0)
                word.line->fail("bars of " + std::to_string(bar) + " words");
            continue;
        }
        if (word.text == ".") {
            held = notes.size();
        } else if (word.text != "-") {
            held = playWord(part, word, at);
        } else {
            if (held == notes.size()) word.line->fail("a note before -");
            // The notes of a gesture have their own lengths, so for them "-" only lets a word
            // pass.
            if (part.instrument)
                for (std::size_t i = held; i < notes.size(); ++i) notes[i].length += step;
        }
        ++at;
    }
    return at;
}

// Gives the first of the notes that the word ends with.
std::size_t Sheet::playWord(const Part& part, const Word& word, double at) {
    std::string_view text = word.text;
    // Words off the beat are a little weaker, unless a mark below says otherwise. Without a tempo
    // there is no beat, and all count as on it.
    double strength = beat == 0 || std::fmod(at, beat) == 0 ? 1 : 0.9;
    if (text.ends_with('!')) strength = 1.25;
    if (text.ends_with('?')) strength = 0.7;
    // The mark has to go before the star is read, since the number must reach to the end of the
    // text: "c5*3!" is three strong notes.
    if (text.ends_with('!') || text.ends_with('?')) text.remove_suffix(1);

    int times = 1;
    if (const std::size_t star = text.find('*'); star != text.npos) {
        const char* const last = text.data() + text.size();
        const auto [end, error] = std::from_chars(text.data() + star + 1, last, times);
        if (error != std::errc() || end != last || times < 1 || times > 99)
            word.line->fail("how many times after the * in " + std::string(word.text));
        text = text.substr(0, star);
    }

    const std::vector<std::string_view> beats = split(text, '_');
    // "c5_e5*2" has 2 beats played 2 times, so 4 slices of a quarter word each: c5, e5, c5, e5.
    const std::size_t count = beats.size() * std::size_t(times);
    std::size_t last = notes.size();
    for (std::size_t i = 0; i < count; ++i) {
        // Set anew for each slice, so a following "-" lengthens only the last one: after
        // "c5_e5/g5" that is e5 and g5.
        last = notes.size();
        for (const std::string_view tone : split(beats[i % beats.size()], '/'))
            playTone(part, readTone(part, word, tone, at), at + double(i) / double(count),
                     1 / double(count), strength);
    }
    return last;
}

void Sheet::playTone(const Part& part, std::vector<double> pitches, double at, double length,
                     double strength) {
    // An instrument gives one note that holds all pitches of the tone.
    if (part.instrument) {
        notes.push_back({.instrument = part.instrument,
                         .start = at * step,
                         .length = length * step,
                         .strength = strength,
                         .pitches = std::move(pitches),
                         .manner = part.manner});
        return;
    }
    // A copy, because the gesture in the cast is played again elsewhere. Its starts count from its
    // own beginning and are moved to this word; of the tone only the first pitch counts, as a
    // shift.
    for (Note note : *part.gesture) {
        note.start += at * step;
        note.strength *= strength;
        for (double& pitch : note.pitches) pitch += pitches.front();
        for (const DataNode* manner : part.manners) note.manner.read(*manner);
        notes.push_back(std::move(note));
    }
}

std::vector<double> Sheet::readTone(const Part& part, const Word& word, std::string_view tone,
                                    double at) const {
    std::vector<double> pitches;
    // "c5>e5" gives two pitches in one tone, while "/" makes separate notes.
    for (const std::string_view text : split(tone, '>')) {
        const std::optional<double> pitch = readPitch(part, text, at);
        if (!pitch) word.line->fail("a note, not " + std::string(word.text));
        pitches.push_back(*pitch + part.manner.pitch);
    }
    return pitches;
}

// "x" is the instrument's own pitch, "r" the root of the chord, a digit one of the chord's tones
// and "c5" the note of that name. Semitones may follow, as in "x-3".
std::optional<double> Sheet::readPitch(const Part& part, std::string_view text, double at) const {
    // A gesture has its home at 0, so "x-3" moves it by three semitones down.
    const double home = part.instrument ? part.instrument->home : 0;
    // Behind the last chord there is none, and "r" and digits are then tried as note names. A
    // place within a word is cut down to that word.
    const Chord* const chord = at < double(chords.size()) ? &chords[std::size_t(at)] : nullptr;
    std::optional<double> pitch;
    if (take(text, 'x'))
        pitch = home;
    else if (part.gesture)
        return std::nullopt;
    else if (chord && take(text, 'r'))
        pitch = rootOf(*chord, home);
    else if (const int number = chord ? takeDigit(text) : 0)
        pitch = toneOf(*chord, home, number);
    else
        pitch = takeNote(text, part.whiteKeys);

    // Whatever follows the pitch must be readable as semitones, or the whole text is refused.
    const std::optional<double> semitones = readSemitones(text);
    if (!pitch || !semitones) return std::nullopt;
    return *pitch + *semitones;
}
