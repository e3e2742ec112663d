// A Speaker plays sounds. Each start gives a channel, which tells how far the sound has got and can
// be turned down or stopped.
#pragma once

#include "device/Sound.h"

#include <functional>
#include <memory>
#include <span>

// How loud a channel sounds, from 0 to 1, and where, from -1 at the left to 1 at the right.
struct SoundMix {
    double volume = 1;
    double pan = 0;
    bool withPicture = false; // it belongs to something that is seen, and not to a press
};

class SoundChannel {
public:
    virtual ~SoundChannel() = default;

    // Milliseconds into the sound. A channel that was stopped, or has ended, keeps its last place.
    virtual double position() const = 0;
    virtual void setMix(SoundMix mix) = 0;
    virtual void stop() = 0;

    // Called once when the sound has ended by itself, never inside another call.
    std::function<void()> onEnd;
};

// Writes the next frames of a sound that is made while it plays, and gives how many it wrote;
// fewer than asked for end the sound. It is asked up to half a second before they are heard.
using SoundGenerator = std::function<std::size_t(std::span<SoundFrame>)>;

class Speaker {
public:
    virtual ~Speaker() = default;

    // Starts the sound `start` milliseconds into it and repeats it from its beginning as often as
    // `repeats` says. A null pointer when no channel is free.
    virtual std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                               unsigned repeats, SoundMix mix) = 0;

    virtual std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) = 0;

    // Lets `seconds` of the game's time pass: feeds what is playing and reports what has ended.
    virtual void advance(double seconds) = 0;
};

// The machine's own sound output; a silent speaker, said so once in the log, when it has none.
std::unique_ptr<Speaker> openSpeaker();

// A speaker that only counts the time. It decodes nothing, so that a game can run on it as fast as
// the processor allows.
std::unique_ptr<Speaker> silentSpeaker();

// A speaker that hands everything it would sound to a listener, exact to the sample and without
// delay: a sound that was started since the last advance begins with the first frame of the next.
// One that starts part-way grows from silence within its first 256 frames.
std::unique_ptr<Speaker>
recordingSpeaker(std::function<void(std::span<const SoundFrame>)> listener);
