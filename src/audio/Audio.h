// Audio is how the clips of the game make sound: each of its operations is a command that a cue can
// give.
#pragma once

#include "audio/AudioController.h"

class Audio {
public:
    // Set once at the start of the game, before any clip plays.
    static inline AudioController* controller = nullptr;

    static constexpr unsigned INFINITE_LOOPS = AudioController::INFINITE_LOOPS;

    static void playFX(const std::string& name, double volume = -1, double pan = 0);
    static void playFXLoop(const std::string& name, double volume = -1,
                           unsigned numLoops = INFINITE_LOOPS, double pan = 0);
    static void fadeFX(const std::string& name, double vol, double fadeTime = 1);
    static void stopFX(const std::string& name);

    static void playMusic(const MusicKey& key, double vol = 1, unsigned numLoops = INFINITE_LOOPS);
    static void fadeMusic(const MusicKey& key, double vol, double fadeTime = 1);
    static void fadeInMusic(const MusicKey& key, double fadeTime = 3);
    static void fadeOutMusic(const MusicKey& key, double fadeTime = 3);
    static void fadeOutAndStopMusic(const MusicKey& key, double fadeTime = 3);
    static void stopMusic(const MusicKey& key);
};
