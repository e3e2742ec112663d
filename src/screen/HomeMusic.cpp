/*
 * Fades out the game music and starts the home music at volume 1, unless that is already playing
 * and can just go on.
 */
#include "screen/HomeMusic.h"

#include "audio/AudioController.h"

void playHomeMusic(AudioController& audio) {
    audio.fadeAndStopMusicSound("game0");
    const SoundElement* music = audio.getMusicSound("homeScreen");
    if (music && music->playing()) return;
    if (SoundElement* started = audio.playMusicSound("homeScreen")) started->setVolume(1);
}
