#include "audio/SoundElement.h"

#include <utility>

namespace {

// A wound tape stays behind the music that it interrupts.
constexpr double tapeVolume = 0.6;

} // namespace

SoundElement::SoundElement(std::string name, std::shared_ptr<const Sound> sound, Speaker& speaker,
                           double soundVolume)
    : name(std::move(name))
    , sound(std::move(sound))
    , speaker(speaker)
    , ownVolume(soundVolume) {}

SoundElement::~SoundElement() {
    clear();
}

void SoundElement::setSoundVolume(double volume) {
    ownVolume = volume;
    mix();
}

void SoundElement::setVolume(double volume) {
    fadeVolume = volume;
    mix();
}

void SoundElement::setMainVolume(double volume) {
    switchVolume = volume;
    mix();
}

void SoundElement::setPan(double pan) {
    side = pan;
    mix();
}

void SoundElement::play(bool loop, unsigned numLoops, double startTime) {
    if (!sound) return;
    stop();
    const bool partWay = startTime > 0;
    on = true;
    endless = (loop && numLoops == INFINITE_LOOPS) || (sync && partWay);
    const unsigned repeats = loop && !partWay ? numLoops : 0;
    start(startTime, endless ? INFINITE_LOOPS : repeats);
}

void SoundElement::stop() {
    silence();
    rwffStop();
    on = held = endless = false;
    pausePosition = 0;
}

void SoundElement::pause() {
    if (!on || held) return;
    pausePosition = position();
    silence();
    held = true;
}

void SoundElement::resume() {
    rwffStop();
    if (held) start(pausePosition, endless ? INFINITE_LOOPS : 0);
}

void SoundElement::clear() {
    stop();
    if (tween) tween->kill();
    sound = nullptr;
    channel = nullptr;
}

double SoundElement::position() const {
    return channel ? channel->position() : 0;
}

void SoundElement::rwffStop() {
    if (tape) pausePosition = tape->positionAfter(tapeChannel ? tapeChannel->position() : 0);
    if (tapeChannel) tapeChannel->stop();
    tape = preparedTape = nullptr;
    tapeChannel = nullptr;
}

void SoundElement::start(double from, unsigned repeats) {
    held = false;
    pausePosition = 0;
    channel = speaker.play(sound, from, repeats, {realVolume(), side});
    if (channel) channel->onEnd = [this] { on = endless = false; };
}

void SoundElement::silence() {
    if (!channel) return;
    channel->stop();
    channel->onEnd = {};
}

void SoundElement::mix() {
    if (channel) channel->setMix({realVolume(), side});
}

void SoundElement::prepare(Winding winding) {
    if (!on) return;
    preparedTape = std::make_shared<TapeSound>(sound);
    preparedTape->prepare(winding, position());
}

void SoundElement::wind(Winding winding) {
    if (!on) return;
    pause();
    if (tapeChannel) tapeChannel->stop();
    tape = preparedTape ? std::exchange(preparedTape, nullptr) : std::make_shared<TapeSound>(sound);
    tape->start(winding, pausePosition);
    tapeChannel = speaker.play([tape = tape](std::span<SoundFrame> out) { return tape->play(out); },
                               {ownVolume * switchVolume * tapeVolume, 0});
}
