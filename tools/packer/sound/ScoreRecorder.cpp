#include "tools/packer/sound/ScoreRecorder.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace {

constexpr std::size_t blockFrames = 64; // the synthesiser's own step
constexpr int bendRange = 48;           // semitones

std::size_t toFrames(double seconds) {
    return std::size_t(std::lround(seconds * soundFramesPerSecond));
}

int toController(double value) {
    return std::clamp(int(std::lround(value * 127)), 0, 127);
}

} // namespace

ScoreRecorder::ScoreRecorder(SoundFont& soundFont, const Score& score)
    : soundFont(soundFont)
    , score(score)
    , synth(soundFont.lend()) {
    for (const Note& note : score.notes) notes.push_back(&note);
    std::ranges::stable_sort(notes, {}, &Note::start);
}

ScoreRecorder::~ScoreRecorder() {
    soundFont.takeBack(synth);
}

Recording ScoreRecorder::record() {
    if (score.loops) return recordLoop();
    play(0);
    constexpr std::size_t pause = soundFramesPerSecond / 20, longestEcho = 6 * soundFramesPerSecond;
    while (!sounding.empty()) playUntil(recording.size() + pause);
    const std::size_t latest = recording.size() + longestEcho;
    while (recording.size() < latest && !isSilent(pause)) playUntil(recording.size() + pause);
    return std::move(recording);
}

// What still sounds at the end of a loop must be heard at its beginning. So it is played until
// nothing new comes in, and only then kept. The kept round fades in, for a moment, over what would
// follow it, so that not even the echo of the room jumps.
Recording ScoreRecorder::recordLoop() {
    constexpr double longestEcho = 4;
    constexpr std::size_t moment = soundFramesPerSecond / 50;
    const std::size_t length = toFrames(score.length);
    const std::size_t before = std::size_t(std::ceil(longestEcho / score.length));
    const std::size_t first = before * length, end = first + length;
    for (std::size_t round = 0; round < end; round += length) play(round);
    play(end, end + moment);

    Recording loop(&recording[first], &recording[end]);
    for (std::size_t i = 0; i < std::min(moment, length); ++i) {
        const SoundFrame after = recording[end + i];
        const float place = float(i) / float(moment);
        loop[i] = {std::lerp(after.left, loop[i].left, place),
                   std::lerp(after.right, loop[i].right, place)};
    }
    return loop;
}

bool ScoreRecorder::isSilent(std::size_t lastFrames) const {
    constexpr float silence = 3e-5F;
    return std::all_of(recording.end() - std::ptrdiff_t(lastFrames), recording.end(),
                       [](SoundFrame frame) {
                           return std::max(std::abs(frame.left), std::abs(frame.right)) < silence;
                       });
}

// Plays the notes as if the sound began at this frame, and breaks off at the end.
void ScoreRecorder::play(std::size_t beginning, std::size_t end) {
    for (const Note* note : notes) {
        const std::size_t start = beginning + toFrames(note->start);
        if (start >= end) break;
        playUntil(start);
        begin(*note, start);
    }
    if (end != never) playUntil(end);
}

void ScoreRecorder::playUntil(std::size_t frame) {
    while (recording.size() < frame) {
        const std::size_t now = recording.size();
        std::erase_if(sounding, [&](const Tone& tone) {
            if (now < tone.end) return false;
            fluid_synth_noteoff(synth, tone.channel, tone.key);
            return true;
        });
        for (Tone& tone : sounding) shape(tone);

        recording.resize(now + blockFrames);
        float* const block = &recording[now].left;
        fluid_synth_write_float(synth, int(blockFrames), block, 0, 2, block, 1, 2);
    }
}

void ScoreRecorder::begin(const Note& note, std::size_t start) {
    const int channel = nextChannel++ % fluid_synth_count_midi_channels(synth);
    const Manner& manner = note.manner;
    const bool isDrum = soundFont.select(synth, channel, *note.instrument);
    const double key = isDrum ? note.instrument->home : note.pitches.front();
    Tone tone{&note, start, start + toFrames(note.length), channel,
              std::clamp(int(std::lround(key)), 0, 127)};

    fluid_synth_pitch_wheel_sens(synth, channel, bendRange);
    fluid_synth_cc(synth, channel, 10, toController((manner.pan + 1) / 2));
    fluid_synth_cc(synth, channel, 91, toController(manner.echo));
    // Nothing can be made louder than it is, so everything begins far below.
    constexpr double loudest = 16;
    const double quieter = -20 * std::log10(std::max(manner.loud / loudest, 1e-5));
    fluid_synth_set_gen(synth, channel, GEN_ATTENUATION, float(10 * quieter)); // in tenths
    fluid_synth_set_gen(synth, channel, GEN_FILTERFC, float(1200 * manner.bright));
    shape(tone);
    fluid_synth_noteon(synth, channel, tone.key, std::clamp(int(100 * note.strength), 1, 127));
    sounding.push_back(tone);
}

// Gives the tone the pitch and the loudness that it has at this moment.
void ScoreRecorder::shape(Tone& tone) {
    const Note& note = *tone.note;
    const Manner& manner = note.manner;
    const std::size_t since = recording.size() - std::min(tone.start, recording.size());
    const double time = double(since) / soundFramesPerSecond;
    const double place = note.length > 0 ? time / note.length : 0;

    const double trill = std::sin(2 * std::numbers::pi * manner.vibratoSpeed * time);
    const double semitones =
        pointAlong(note.pitches, place) + manner.vibratoDepth * trill - tone.key;
    const int bend = std::clamp(8192 + int(std::lround(8192 * semitones / bendRange)), 0, 16383);
    if (std::exchange(tone.bend, bend) != bend) fluid_synth_pitch_bend(synth, tone.channel, bend);

    double loudness = pointAlong(note.swell, place);
    if (1000 * time < manner.attack) loudness *= 1000 * time / manner.attack;
    const int expression = toController(std::sqrt(loudness)); // which the synthesiser squares
    if (std::exchange(tone.expression, expression) != expression)
        fluid_synth_cc(synth, tone.channel, 11, expression);
}
