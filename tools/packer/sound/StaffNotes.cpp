#include "tools/packer/sound/StaffNotes.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace {

// The stretch of a curve between two places, which count from 0 to 1.
std::vector<double> stretch(const std::vector<double>& curve, double from, double to) {
    constexpr int pieces = 8;
    if (curve.size() < 2) return curve;
    std::vector<double> points;
    for (int i = 0; i <= pieces; ++i)
        points.push_back(pointAlong(curve, std::lerp(from, to, double(i) / pieces)));
    return points;
}

// A word may end with how strongly it is played, as in "c5!" and "c5?".
std::optional<double> takeStress(std::string_view& text) {
    if (!text.ends_with('!') && !text.ends_with('?')) return std::nullopt;
    const double strength = text.back() == '!' ? 1.25 : 0.7;
    text.remove_suffix(1);
    return strength;
}

// "c5*3" is played three times. The number is missing when it can't be read.
std::optional<int> takeTimes(std::string_view& text) {
    const std::size_t star = text.find('*');
    if (star == text.npos) return 1;
    int times = 0;
    const char* const last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data() + star + 1, last, times);
    if (error != std::errc() || end != last || times < 1 || times > 99) return std::nullopt;
    text = text.substr(0, star);
    return times;
}

} // namespace

// In music a line that ends early begins again, so an accompaniment is written only once.
StaffNotes::StaffNotes(const Staff& staff, const Rhythm& rhythm)
    : staff(staff)
    , rhythm(rhythm) {
    if (rhythm.step <= 0) staff.line.fail("a tempo before the notes");
    for (const auto& [from, to] : staff.stretches) {
        end = playOnce(from);
        while (end < to) end = playOnce(end);
        if (to > 0 && end > to) staff.line.fail("notes that end with the bars");
    }
    // Only now is it known how long each note is held, and where in its line it stands.
    for (Note& note : notes) shape(note);
}

// Plays all words from one word of the sound on, and gives where they end.
int StaffNotes::playOnce(int at) {
    std::size_t held = notes.size(); // the first of the notes that "-" makes longer
    for (const Word& word : staff.words) {
        if (word.text == "|") {
            if (rhythm.bar == 0 || at % rhythm.bar != 0)
                word.line->fail("bars of " + std::to_string(rhythm.bar) + " words");
            continue;
        }
        if (word.text == ".") {
            held = notes.size();
        } else if (word.text != "-") {
            held = playWord(word, at);
        } else {
            if (held == notes.size()) word.line->fail("a note before -");
            if (staff.instrument)
                for (std::size_t i = held; i < notes.size(); ++i) notes[i].length += rhythm.step;
        }
        ++at;
    }
    return at;
}

// Gives the first of the notes that the word ends with.
std::size_t StaffNotes::playWord(const Word& word, int at) {
    std::string_view text = word.text;
    const bool onBeat = rhythm.beat == 0 || at % rhythm.beat == 0;
    const double strength = takeStress(text).value_or(onBeat ? 1 : 0.9);
    const std::optional<int> times = takeTimes(text);
    if (!times) word.line->fail("how many times after the * in " + std::string(word.text));

    const std::vector<std::string_view> beats = split(text, '_');
    const std::size_t count = beats.size() * std::size_t(*times);
    std::size_t last = notes.size();
    for (std::size_t i = 0; i < count; ++i) {
        last = notes.size();
        for (const std::string_view tone : split(beats[i % beats.size()], '/'))
            playTone(readTone(word, tone, at), at + double(i) / double(count), 1 / double(count),
                     strength);
    }
    return last;
}

void StaffNotes::playTone(std::vector<double> pitches, double at, double length, double strength) {
    if (staff.instrument) {
        notes.push_back({.instrument = staff.instrument,
                         .start = at * rhythm.step,
                         .length = length * rhythm.step,
                         .strength = strength,
                         .pitches = std::move(pitches),
                         .manner = staff.manner});
        return;
    }
    for (Note note : *staff.gesture) {
        note.start += at * rhythm.step;
        note.strength *= strength;
        for (double& pitch : note.pitches) pitch += pitches.front();
        for (const DataNode* manner : staff.manners) note.manner.read(*manner);
        notes.push_back(std::move(note));
    }
}

std::vector<double> StaffNotes::readTone(const Word& word, std::string_view tone, int at) const {
    std::vector<double> pitches;
    for (const std::string_view text : split(tone, '>')) {
        const std::optional<double> pitch = readPitch(text, at);
        if (!pitch) word.line->fail("a note, not " + std::string(word.text));
        pitches.push_back(*pitch + staff.manner.pitch);
    }
    return pitches;
}

// "x" is the instrument's own pitch, "r" the root of the chord, a digit one of the chord's tones
// and "c5" the note of that name. Semitones may follow, as in "x-3".
std::optional<double> StaffNotes::readPitch(std::string_view text, int at) const {
    const double home = staff.instrument ? staff.instrument->home : 0;
    const Chord* const chord = at < int(rhythm.chords.size()) ? &rhythm.chords[at] : nullptr;
    std::optional<double> pitch;
    if (take(text, 'x'))
        pitch = home;
    else if (staff.gesture)
        return std::nullopt;
    else if (chord && take(text, 'r'))
        pitch = rootOf(*chord, home);
    else if (const int number = chord ? takeDigit(text) : 0)
        pitch = toneOf(*chord, home, number);
    else
        pitch = takeNote(text, staff.whiteKeys);

    const std::optional<double> semitones = readSemitones(text);
    if (!pitch || !semitones) return std::nullopt;
    return *pitch + *semitones;
}

// Gives a note its share of the staff's swell, and its last length.
void StaffNotes::shape(Note& note) const {
    const double from = staff.stretches.front().first * rhythm.step;
    const double length = end * rhythm.step - from;
    const double place = (note.start - from) / length;
    if (staff.gesture) {
        note.manner.loud *= pointAlong(staff.swell, place);
        return;
    }
    note.swell = stretch(staff.swell, place, place + note.length / length);
    note.length = note.length * staff.manner.touch + staff.manner.ring / 1000;
}
