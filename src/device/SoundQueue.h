// A SoundQueue is a run of sound that is heard while more is put in at its end.
#pragma once

#include "device/SoundOutput.h"
#include "device/Speaker.h"

#include <array>
#include <vector>

class SoundQueue {
public:
    // How much is put in at a time. All pieces but the one being heard are kept ahead, which is
    // what the game may stand still for without a gap in the sound: 0.37 seconds.
    static constexpr std::size_t pieceFrames = 4096;
    static constexpr std::size_t pieces = 5;

    explicit SoundQueue(const SoundOutput& output);
    ~SoundQueue();
    SoundQueue(const SoundQueue&) = delete;
    SoundQueue& operator=(const SoundQueue&) = delete;

    void setMix(SoundMix mix);

    // Takes out what has been heard, so that there is room for more.
    void clean();
    bool hasRoom() const { return !free.empty(); }
    bool empty() const { return free.size() == pieces; }
    void add(std::span<const SoundFrame> piece);

    // Begins to sound, or goes on where it fell silent because nothing more had come.
    void play();

    std::int64_t heard() const;

private:
    const SoundOutput& output;
    unsigned source;
    std::array<unsigned, pieces> buffers;
    std::vector<unsigned> free;
    std::int64_t added = 0, removed = 0; // frames
};
