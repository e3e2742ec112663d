/*
 * Plays one score on a borrowed synthesiser and collects what it renders. The notes are taken in
 * order of their start: the sound is rendered up to a note's start, then the note begins on a
 * channel of its own. The length of the recording serves as the clock, and before each block the
 * tones that are over are released and the others get their present pitch and loudness. An effect
 * then runs on until it has died away, while a loop is played several rounds and cut out of the
 * middle.
 */
#include "tools/packer/sound/Recital.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr std::size_t blockFrames = 64; // the synthesiser's own step
constexpr int channels = 256;
constexpr int bendRange = 48; // semitones

// Times are rounded to the nearest frame.
std::size_t toFrames(double seconds) {
    return std::size_t(std::lround(seconds * soundFramesPerSecond));
}

// MIDI controllers go from 0 to 127, so 0.5 becomes 64, the middle.
int toController(double value) {
    return std::clamp(int(std::lround(value * 127)), 0, 127);
}

} // namespace

Recital::Recital(SoundFont& soundFont, const Score& score)
    : soundFont(soundFont)
    , score(score)
    , synth(soundFont.lend()) {
    // These point into the score, which therefore has to stay unchanged while the recital lives.
    for (const Note& note : score.notes) notes.push_back(&note);
    // Stable, so notes that start together keep the order of the score and get the same channels
    // each time.
    std::ranges::stable_sort(notes, {}, &Note::start);
}

Recital::~Recital() {
    soundFont.takeBack(synth);
}

Recording Recital::record() {
    if (score.loops) return recordLoop();
    play(0);
    constexpr std::size_t pause = soundFramesPerSecond / 20, longestEcho = 6 * soundFramesPerSecond;
    const std::size_t latest = recording.size() + longestEcho;
    // Plays before it asks, so that there are enough frames for isSilent to look back on.
    do playUntil(recording.size() + pause);
    while (recording.size() < latest && (!sounding.empty() || !isSilent(pause)));
    // Leaves the member empty; a recital is for one recording.
    return std::move(recording);
}

// What still sounds at the end of a loop must be heard at its beginning, so it is played until
// nothing new comes in, and one later round is kept. That round fades in over what follows it, so
// that not even the echo of the room jumps.
Recording Recital::recordLoop() {
    constexpr double longestEcho = 4;
    constexpr std::size_t seam = soundFramesPerSecond / 50;
    const std::size_t length = toFrames(score.length);
    // Enough rounds to fill the longest echo. At 1.5 seconds a round, 4 / 1.5 is rounded up to 3:
    // rounds 0 to 2 are thrown away and round 3 is kept.
    const std::size_t kept = std::size_t(std::ceil(longestEcho / score.length));
    // One round beyond the kept one is begun as well, because the seam needs to hear what follows.
    for (std::size_t round = 0; round <= kept + 1; ++round) play(round * length);
    playUntil((kept + 1) * length + seam);

    Recording loop(recording.begin() + std::ptrdiff_t(kept * length),
                   recording.begin() + std::ptrdiff_t((kept + 1) * length));
    // The first frame is wholly what came after the loop's last one, so the jump back goes on
    // without a break; by the end of the seam it is wholly the loop's own.
    for (std::size_t i = 0; i < std::min(seam, length); ++i) {
        const SoundFrame after = recording[(kept + 1) * length + i];
        const float place = float(i) / float(seam);
        loop[i] = {std::lerp(after.left, loop[i].left, place),
                   std::lerp(after.right, loop[i].right, place)};
    }
    return loop;
}

// Needs a recording of at least that many frames. The limit is 80 decibels below full scale.
bool Recital::isSilent(std::size_t lastFrames) const {
    constexpr float silence = 1e-4F;
    return std::all_of(recording.end() - std::ptrdiff_t(lastFrames), recording.end(),
                       [](SoundFrame frame) {
                           return std::max(std::abs(frame.left), std::abs(frame.right)) < silence;
                       });
}

// Plays all notes, as if the sound began at this frame.
void Recital::play(std::size_t beginning) {
    for (const Note* note : notes) {
        const std::size_t start = beginning + toFrames(note->start);
        playUntil(start);
        begin(*note, start);
    }
}

// Renders whole blocks, so it can go up to 63 frames beyond the frame asked for. When that has
// been reached already, it does nothing.
void Recital::playUntil(std::size_t frame) {
    while (recording.size() < frame) {
        const std::size_t now = recording.size();
        // Release comes first, so that a tone that is over isn't shaped again. It leaves the list
        // at once, though the synthesiser may still let it fade.
        std::erase_if(sounding, [&](const Tone& tone) {
            if (now < tone.end) return false;
            fluid_synth_noteoff(synth, tone.channel, tone.key);
            return true;
        });
        for (const Tone& tone : sounding) shape(tone);

        recording.resize(now + blockFrames);
        // Taken after the resize, which may move the frames. Both sides are written into the same
        // block, two floats apart, the right one beginning at offset 1.
        float* const block = &recording[now].left;
        fluid_synth_write_float(synth, int(blockFrames), block, 0, 2, block, 1, 2);
    }
}

void Recital::begin(const Note& note, std::size_t start) {
    // Bend, pan and echo belong to a whole channel, so notes that overlap need different ones.
    // After 256 notes the channels are used again from the first.
    const int channel = nextChannel++ % channels;
    const Manner& manner = note.manner;
    const bool isDrum = soundFont.select(synth, channel, *note.instrument);
    // A drum is struck at its instrument's own key; other notes begin at their first pitch. The
    // key is a whole number, and what rounding loses is made up by the bend: 72.5 is struck as 73
    // and bent by -0.5.
    const double key = isDrum ? note.instrument->home : note.pitches.front();
    const Tone tone{&note, start, start + toFrames(note.length), channel,
                    std::clamp(int(std::lround(key)), 0, 127)};

    fluid_synth_pitch_wheel_sens(synth, channel, bendRange);
    fluid_synth_cc(synth, channel, 10, toController((manner.pan + 1) / 2));
    fluid_synth_cc(synth, channel, 91, toController(manner.echo));
    // The filter counts in cents, 1200 to an octave.
    fluid_synth_set_gen(synth, channel, GEN_FILTERFC, float(1200 * manner.bright));
    // Before the note is struck, so that it doesn't begin with the bend and loudness of the
    // channel's last tone.
    shape(tone);
    // At least 1, since MIDI takes a strength of 0 as the end of a note.
    fluid_synth_noteon(synth, channel, tone.key, std::clamp(int(100 * note.strength), 1, 127));
    sounding.push_back(tone);
}

// Gives the tone the pitch and the loudness that it has at this moment.
void Recital::shape(const Tone& tone) {
    const Note& note = *tone.note;
    const Manner& manner = note.manner;
    // The smaller of the two is subtracted because the counts have no sign and would wrap below
    // zero.
    const double time =
        double(recording.size() - std::min(tone.start, recording.size())) / soundFramesPerSecond;
    // A note without length stays at the first point of its curves.
    const double place = note.length > 0 ? time / note.length : 0;

    const double trill =
        manner.vibratoDepth * std::sin(2 * std::numbers::pi * manner.vibratoSpeed * time);
    const double bend = pointAlong(note.pitches, place) + trill - tone.key;
    // 8192 is the middle, no bend at all. 12 semitones up are 8192 + 8192 * 12 / 48 = 10240; the
    // clamp keeps extremes within MIDI's 14 bits.
    fluid_synth_pitch_bend(synth, tone.channel,
                           std::clamp(8192 + int(std::lround(8192 * bend / bendRange)), 0, 16383));

    double loudness = manner.loudness * pointAlong(note.swell, place);
    if (time < manner.attack) loudness *= time / manner.attack;
    // The synthesiser squares what it is told.
    fluid_synth_cc(synth, tone.channel, 11, toController(std::sqrt(loudness)));
}
