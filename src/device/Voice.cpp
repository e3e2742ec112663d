/*
 * Moves a stream into a sound queue piece by piece, or only counts its frames when there is no
 * output. A voice goes from playing to stopped or ended and never back; a stopped one keeps its
 * queue until it has faded.
 */
#include "device/Voice.h"

#include <utility>

// Turned down, a sound falls silent within one step of the mixer; cut off, it would click. The
// steps are shorter than this.
constexpr std::int64_t fadeOut = soundFramesPerSecond / 20;

Voice::Voice(SoundStream what, SoundMix mix, const SoundOutput* output)
    : stream(std::move(what)) {
    if (!output) return;
    queue.emplace(*output);
    queue->setMix(mix);
    feed();
}

double Voice::position() const {
    return stream.position(heard());
}

void Voice::setMix(SoundMix mix) {
    if (playing() && queue) queue->setMix(mix);
}

void Voice::stop() {
    if (playing()) {
        // Has to come before the state changes, because afterwards `heard` gives `last` itself.
        last = heard();
        fading = fadeOut;
        if (queue) queue->setMix({.volume = 0});
    }
    state = Stopped;
}

void Voice::advance(std::int64_t frames) {
    // The fade lasts 2205 frames: with steps of 735 the queue goes at the third.
    if (state == Stopped && (fading -= frames) <= 0) leaveOutput();
    if (!playing()) return;

    if (queue)
        feed();
    else
        stream.skip(frames);
    // A stream that has ended may still have pieces waiting to be heard.
    if (!stream.ended() || (queue && !queue->empty())) return;
    last = stream.passed();
    state = Ended;
    leaveOutput();
}

void Voice::reportEnd() {
    // Emptied before the call, so that it can't be called twice.
    if (state == Ended && onEnd) std::exchange(onEnd, {})();
}

std::int64_t Voice::heard() const {
    if (!playing()) return last;
    return queue ? queue->heard() : stream.passed();
}

void Voice::feed() {
    queue->clean();
    while (queue->hasRoom() && !stream.ended()) {
        std::array<SoundFrame, SoundQueue::pieceFrames> piece;
        if (const std::size_t count = stream.read(piece)) queue->add({piece.data(), count});
    }
    if (!queue->empty()) queue->play();
}
