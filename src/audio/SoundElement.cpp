/*
 * Drives one sound through two channels, its ordinary one and that of its tape; winding pauses the
 * first and runs the second. The place in pausePosition ties them together: a pause or the end of
 * a tape leaves it there, and resuming starts a new channel from it. Changes of volume or pan go
 * at once to the channels that there are.
 */
#include "audio/SoundElement.h"

#include <utility>

namespace {

// A wound tape stays behind the music that it interrupts.
constexpr double rwffVolumeFactor = 0.6;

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

void SoundElement::setSoundChannel(std::shared_ptr<SoundChannel> next) {
    silence();
    channel = std::move(next);
}

void SoundElement::setSoundVolume(double volume) {
    ownVolume = volume;
    updateSoundChannel();
}

void SoundElement::setVolume(double volume) {
    fadeVolume = volume;
    updateSoundChannel();
}

void SoundElement::setMainVolume(double volume) {
    switchVolume = volume;
    updateSoundChannel();
}

void SoundElement::setPan(double pan) {
    side = pan;
    updateSoundChannel();
}

void SoundElement::play(bool loop, unsigned numLoops, double startTime) {
    if (!sound) return;
    // Must come before the flags are set, since it resets them.
    stop();
    const bool partWay = startTime > 0;
    on = true;
    endless = (loop && numLoops == INFINITE_LOOPS) || (sync && partWay);
    // With `loop` and a count of 3, a start at 0 repeats 3 times, but one at 500 ms not at all,
    // unless the track keeps step: then it is endless.
    const unsigned repeats = loop && !partWay ? numLoops : 0;
    start(startTime, endless ? INFINITE_LOOPS : repeats);
}

void SoundElement::stop() {
    silence();
    rwffStop();
    on = held = endless = false;
    // Comes after rwffStop, which may write the tape's place here.
    pausePosition = 0;
}

void SoundElement::pause() {
    if (!on || held) return;
    pausePosition = position();
    silence();
    held = true;
}

void SoundElement::resume() {
    // Moves pausePosition to where the tape has got, so it has to run before the start below.
    rwffStop();
    if (held) start(pausePosition, endless ? INFINITE_LOOPS : 0);
}

void SoundElement::clear() {
    stop();
    if (tween) tween->kill();
    // Without a sound play returns at once, and with `on` false so do pausing, preparing and
    // winding.
    sound = nullptr;
    setSoundChannel(nullptr);
}

void SoundElement::rwffStop() {
    // Worked out while tape and channel are still there; without a channel it is the place where
    // the tape began.
    if (rwffing())
        pausePosition = rwffSoundPlayer->positionAfter(rwffChannel ? rwffChannel->position() : 0);
    if (rwffChannel) rwffChannel->stop();
    rwffSoundPlayer = preparedTape = nullptr;
    rwffChannel = nullptr;
}

void SoundElement::rwffPause() {
    // Taken beforehand, because rwffStop drops both tapes.
    const auto tape = rwffing() ? rwffSoundPlayer : preparedTape;
    rwffStop();
    preparedTape = tape;
}

void SoundElement::start(double from, unsigned repeats) {
    held = false;
    pausePosition = 0;
    setSoundChannel(speaker.play(sound, from, repeats, transform()));
    if (channel) channel->onEnd = [this] { on = endless = false; };
}

void SoundElement::silence() {
    if (!channel) return;
    channel->stop();
    // A late end of the old channel would otherwise mark an element that has been started anew as
    // over.
    channel->onEnd = {};
}

void SoundElement::updateSoundChannel() {
    if (channel) channel->setMix(transform());
    if (rwffChannel) rwffChannel->setMix(rwffChannelTransform());
}

SoundMix SoundElement::transform() const {
    return {realVolume(), side, withPicture};
}

SoundMix SoundElement::rwffChannelTransform() const {
    // Fades don't count here: an own volume of 0.5 with the switch at 1 gives 0.3, even when the
    // music is faded to 0.
    return {.volume = ownVolume * switchVolume * rwffVolumeFactor};
}

void SoundElement::prepare(Winding winding) {
    if (!on) return;
    preparedTape = std::make_shared<TapeSound>(sound);
    preparedTape->prepare(winding, position());
}

void SoundElement::wind(Winding winding) {
    if (!on) return;
    pause();
    if (rwffChannel) rwffChannel->stop();
    rwffSoundPlayer =
        preparedTape ? std::exchange(preparedTape, nullptr) : std::make_shared<TapeSound>(sound);
    rwffSoundPlayer->start(winding, pausePosition);
    // The generator shares the tape, which therefore outlives the element's own pointer if need
    // be.
    const auto generate = [tape = rwffSoundPlayer](auto out) { return tape->play(out); };
    rwffChannel = speaker.play(generate, rwffChannelTransform());
}
