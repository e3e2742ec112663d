#include "tools/packer/sound/Pitch.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <charconv>
#include <cmath>
#include <map>

namespace {

// A letter with "s" for sharp or "b" for flat: semitones above c.
std::optional<int> takeLetter(std::string_view& text, int whiteKeys = 0) {
    constexpr std::string_view letters = "cdefgab";
    constexpr std::array<int, 7> keys = {0, 2, 4, 5, 7, 9, 11};
    const std::size_t letter = text.empty() ? text.npos : letters.find(text.front());
    if (letter == text.npos) return std::nullopt;
    text.remove_prefix(1);

    const int place = int(letter) + whiteKeys;
    const int octave = int(std::floor(place / 7.0));
    const int accidental = take(text, 's') ? 1 : take(text, 'b') ? -1 : 0;
    return 12 * octave + keys[std::size_t(place - 7 * octave)] + accidental;
}

double upFrom(double lowest, int aboveC) {
    return aboveC + 12 * std::ceil((lowest - aboveC) / 12);
}

} // namespace

std::optional<Chord> readChord(std::string symbol) {
    static const std::map<std::string_view, Chord> kinds = {
        {"", {0, 4, 7}},       {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}},  {"m7", {0, 3, 7, 10}},
        {"j7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}}, {"m6", {0, 3, 7, 9}},  {"2", {0, 2, 7}},
        {"4", {0, 5, 7}},      {"5", {0, 7}},       {"dim", {0, 3, 6, 9}}, {"aug", {0, 4, 8}},
    };
    if (!symbol.empty()) symbol[0] = char(std::tolower(symbol[0]));
    std::string_view kind = symbol;
    const std::optional<int> root = takeLetter(kind);
    if (!root || !kinds.contains(kind)) return std::nullopt;

    Chord chord = kinds.at(kind);
    for (int& tone : chord) tone += *root;
    return chord;
}

double rootOf(const Chord& chord, double lowest) {
    return upFrom(lowest, chord.front());
}

double toneOf(const Chord& chord, double lowest, int number) {
    std::vector<double> tones;
    for (const int tone : chord) tones.push_back(upFrom(lowest, tone));
    std::ranges::sort(tones);
    const int count = int(tones.size());
    return tones[std::size_t((number - 1) % count)] + 12 * ((number - 1) / count);
}

std::optional<double> takeNote(std::string_view& text, int whiteKeys) {
    const std::optional<int> letter = takeLetter(text, whiteKeys);
    const int octave = takeDigit(text);
    if (!letter || octave == 0) return std::nullopt;
    return *letter + 12 * (octave + 1);
}

std::optional<double> readSemitones(std::string_view text) {
    if (text.empty()) return 0;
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
