/*
 * Reads notes, chords and intervals out of the words of a score and turns them into numbers of
 * semitones. The functions that take something cut it off the front of the view they are given, so
 * a caller can go on with the rest of the word. A chord is first kept as tones above some c and
 * gets its octave only when it is asked for a pitch from a lowest key up.
 */
#include "tools/packer/sound/Pitch.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cmath>

namespace {

// A letter with "s" for sharp or "b" for flat: semitones above c.
std::optional<int> takeLetter(std::string_view& text, int whiteKeys = 0) {
    constexpr std::string_view letters = "cdefgab";
    constexpr std::array<int, 7> keys = {0, 2, 4, 5, 7, 9, 11};
    const std::size_t letter = text.empty() ? text.npos : letters.find(text.front());
    if (letter == text.npos) return std::nullopt;
    text.remove_prefix(1);

    // Counts in white keys, then splits off the octave. It rounds down, not towards zero, so that
    // the index stays within 0 to 6: c moved by -1 is place -1, octave -1, key 11, which makes -1,
    // the b below.
    const int place = int(letter) + whiteKeys;
    const int octave = int(std::floor(place / 7.0));
    const int accidental = take(text, 's') ? 1 : take(text, 'b') ? -1 : 0;
    return 12 * octave + keys[std::size_t(place - 7 * octave)] + accidental;
}

// The first pitch of this name that isn't below the lowest: for a, 9 above c, and a lowest of 60
// it is 69; for a lowest of 70 it is 81.
double upFrom(double lowest, int aboveC) {
    return aboveC + 12 * std::ceil((lowest - aboveC) / 12);
}

} // namespace

std::optional<Chord> readChord(std::string_view symbol) {
    if (symbol.empty()) return std::nullopt;
    std::string letters(symbol);
    // Only the first letter may be a capital, so "Am" and "am" are the same chord.
    letters[0] = char(std::tolower(letters[0]));
    std::string_view kind = letters;
    const std::optional<int> root = takeLetter(kind);
    const bool minor = take(kind, 'm');
    if (!root || !kind.empty()) return std::nullopt;
    // A minor chord has its third 3 semitones above the root, a major one 4. "Am" becomes 9, 12
    // and 16.
    return Chord{*root, *root + (minor ? 3 : 4), *root + 7};
}

double rootOf(const Chord& chord, double lowest) {
    return upFrom(lowest, chord.front());
}

// Numbers begin at 1 and count upwards by pitch, not from the root. "Am" from 60 has the tones 60,
// 64 and 69; number 4 is the first again, an octave higher, at 72.
double toneOf(const Chord& chord, double lowest, int number) {
    std::array<double, 3> tones;
    std::ranges::transform(chord, tones.begin(), [&](int tone) { return upFrom(lowest, tone); });
    std::ranges::sort(tones);
    return tones[(number - 1) % 3] + 12 * ((number - 1) / 3);
}

// The octave digit is required: "c5" gives 0 + 12 * 6 = 72. On failure the text may already have
// lost its letter.
std::optional<double> takeNote(std::string_view& text, int whiteKeys) {
    const std::optional<int> letter = takeLetter(text, whiteKeys);
    const int octave = takeDigit(text);
    if (!letter || octave == 0) return std::nullopt;
    return *letter + 12 * (octave + 1);
}

std::optional<double> readSemitones(std::string_view text) {
    if (text.empty()) return 0;
    // A sign is demanded, so "3" is refused. The plus is taken off here because from_chars doesn't
    // accept one.
    if (!take(text, '+') && text.front() != '-') return std::nullopt;
    double number = 0;
    const char* const last = text.data() + text.size();
    const auto [end, error] = std::from_chars(text.data(), last, number);
    if (error != std::errc() || end != last) return std::nullopt;
    return number;
}

bool take(std::string_view& text, char letter) {
    if (!text.starts_with(letter)) return false;
    text.remove_prefix(1);
    return true;
}

int takeDigit(std::string_view& text) {
    if (text.empty() || text.front() < '1' || text.front() > '9') return 0;
    const int digit = text.front() - '0';
    text.remove_prefix(1);
    return digit;
}

// Empty parts are kept: "a||b" split at "|" gives three, and an empty text gives one empty part.
// The parts look into the given text and must not outlive it.
std::vector<std::string_view> split(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        const std::size_t end = text.find(separator);
        parts.push_back(text.substr(0, end));
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}
