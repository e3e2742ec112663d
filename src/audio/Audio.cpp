/*
 * Passes the sound commands on to the one controller, which must be set before the first call
 * because it isn't checked here. Playing goes through function members of the controller that can
 * be replaced, while fading and stopping call its methods directly.
 */
#include "audio/Audio.h"

// With the controller's default function, a negative volume leaves the effect's sound volume as it
// is.
void Audio::playFX(const std::string& name, double volume, double pan) {
    controller->audioPlayFX(name, volume, pan);
}

void Audio::playFXLoop(const std::string& name, double volume, unsigned numLoops, double pan) {
    controller->audioPlayFXLoop(name, volume, numLoops, pan);
}

void Audio::fadeFX(const std::string& name, double vol, double fadeTime) {
    controller->audioFadeFX(name, vol, fadeTime);
}

void Audio::stopFX(const std::string& name) {
    controller->audioStopFX(name);
}

void Audio::playMusic(const MusicKey& key, double vol, unsigned numLoops) {
    controller->audioPlayMusic(key, vol, numLoops);
}

void Audio::fadeMusic(const MusicKey& key, double vol, double fadeTime) {
    controller->audioFadeMusic(key, vol, fadeTime);
}

void Audio::fadeInMusic(const MusicKey& key, double fadeTime) {
    controller->audioFadeInMusic(key, fadeTime);
}

void Audio::fadeOutMusic(const MusicKey& key, double fadeTime) {
    controller->audioFadeOutMusic(key, fadeTime);
}

void Audio::fadeOutAndStopMusic(const MusicKey& key, double fadeTime) {
    controller->audioFadeOutAndStopMusic(key, fadeTime);
}

void Audio::stopMusic(const MusicKey& key) {
    controller->audioStopMusic(key);
}
