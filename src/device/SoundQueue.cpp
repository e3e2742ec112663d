#include "device/SoundQueue.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <numbers>

SoundQueue::SoundQueue(const SoundOutput& output)
    : output(output) {
    output.select();
    alGenSources(1, &source);
    alGenBuffers(pieces, buffers.data());
    free.assign(buffers.begin(), buffers.end());
}

SoundQueue::~SoundQueue() {
    output.select();
    alDeleteSources(1, &source);
    alDeleteBuffers(pieces, buffers.data());
}

// The speakers stand at 30 degrees to the left and to the right. To pan a sound to one of them, its
// other half wanders over there; both together are then no louder than one was.
void SoundQueue::setMix(SoundMix mix) {
    constexpr double left = std::numbers::pi / 6, right = -left;
    const double pan = std::clamp(mix.pan, -1.0, 1.0);
    const float angles[]{float(std::lerp(left, right, std::max(pan, 0.0))),
                         float(std::lerp(right, left, std::max(-pan, 0.0)))};
    output.select();
    alSourcefv(source, AL_STEREO_ANGLES, angles);
    alSourcef(source, AL_GAIN, mix.volume / (1 + std::abs(pan)));
}

void SoundQueue::clean() {
    output.select();
    ALint done = 0;
    for (alGetSourcei(source, AL_BUFFERS_PROCESSED, &done); done > 0; --done) {
        ALuint buffer;
        ALint bytes;
        alSourceUnqueueBuffers(source, 1, &buffer);
        alGetBufferi(buffer, AL_SIZE, &bytes);
        removed += bytes / sizeof(SoundFrame);
        free.push_back(buffer);
    }
}

void SoundQueue::add(std::span<const SoundFrame> piece) {
    output.select();
    alBufferData(free.back(), AL_FORMAT_STEREO_FLOAT32, piece.data(), piece.size_bytes(),
                 soundFramesPerSecond);
    alSourceQueueBuffers(source, 1, &free.back());
    free.pop_back();
    added += piece.size();
}

void SoundQueue::play() {
    output.select();
    ALint state;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) alSourcePlay(source);
}

// The offset is asked for first: a source that stops in between has been heard to its end.
std::int64_t SoundQueue::heard() const {
    output.select();
    ALint offset, state;
    alGetSourcei(source, AL_SAMPLE_OFFSET, &offset);
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED ? added : removed + offset;
}
