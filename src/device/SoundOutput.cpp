/*
 * Opens an OpenAL device, either the machine's default or a loopback device that renders only when
 * asked, and owns it together with one context on it. The current context is shared by the whole
 * process, so `select` has to come before calls that work on sources or buffers.
 */
#include "device/SoundOutput.h"

#include <AL/alc.h>
#include <AL/alext.h>

#include <array>

std::unique_ptr<SoundOutput> SoundOutput::loudspeakers() {
    ALCdevice* const device = alcOpenDevice(nullptr);
    if (!device) return nullptr;
    const std::array settings{ALC_FREQUENCY, soundFramesPerSecond, ALC_HRTF_SOFT, ALC_FALSE, 0};
    auto output = std::make_unique<SoundOutput>(device, settings.data());
    // Without a context the output is destroyed here, which also closes the device.
    return output->context ? std::move(output) : nullptr;
}

std::unique_ptr<SoundOutput> SoundOutput::memory() {
    const auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
        alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    // Two floats a frame is the layout of SoundFrame, which `mix` has filled directly. The limiter
    // is off so that it doesn't change loud passages.
    const std::array settings{ALC_FORMAT_CHANNELS_SOFT,
                              ALC_STEREO_SOFT,
                              ALC_FORMAT_TYPE_SOFT,
                              ALC_FLOAT_SOFT,
                              ALC_FREQUENCY,
                              soundFramesPerSecond,
                              ALC_HRTF_SOFT,
                              ALC_FALSE,
                              ALC_OUTPUT_LIMITER_SOFT,
                              ALC_FALSE,
                              0};
    return std::make_unique<SoundOutput>(open(nullptr), settings.data());
}

SoundOutput::SoundOutput(ALCdevice* device, const int* settings)
    : device(device)
    , context(alcCreateContext(device, settings)) {}

SoundOutput::~SoundOutput() {
    // A context must not be current when it is destroyed, and it has to go before its device.
    if (alcGetCurrentContext() == context) alcMakeContextCurrent(nullptr);
    alcDestroyContext(context);
    alcCloseDevice(device);
}

bool SoundOutput::connected() const {
    // Stays true if the device can't answer the question.
    ALCint there = ALC_TRUE;
    alcGetIntegerv(device, ALC_CONNECTED, 1, &there);
    return there == ALC_TRUE;
}

void SoundOutput::mix(std::span<SoundFrame> out) {
    static const auto render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(
        alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    render(device, out.data(), out.size());
}

void SoundOutput::select() const {
    if (alcGetCurrentContext() != context) alcMakeContextCurrent(context);
}
