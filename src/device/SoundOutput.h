// The SoundOutput is where sound is heard: the machine's loudspeakers, or a place in memory that
// gives back the very frames that they would have been sent.
#pragma once

#include "device/Sound.h"

#include <memory>
#include <span>

struct ALCcontext_struct;
struct ALCdevice_struct;

class SoundOutput {
public:
    // A null pointer when the machine has no loudspeakers that can be used.
    static std::unique_ptr<SoundOutput> loudspeakers();
    static std::unique_ptr<SoundOutput> memory();

    SoundOutput(ALCdevice_struct* device, const int* settings);
    ~SoundOutput();
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;

    // Whether it is still there: loudspeakers can be unplugged.
    bool connected() const;

    // Mixes the next frames, of an output in memory.
    void mix(std::span<SoundFrame> out);

    // Makes this the output that the sound library's calls mean.
    void select() const;

private:
    ALCdevice_struct* device;
    ALCcontext_struct* context;
};
