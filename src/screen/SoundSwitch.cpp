/*
 * Reads and changes one of the audio controller's two switches, chosen by kind. The state stays in
 * the controller, so refresh can bring the button up to date after a change made elsewhere.
 */
#include "screen/SoundSwitch.h"

#include "audio/AudioController.h"

SoundSwitch::SoundSwitch(const GameShell& shell, Kind kind, std::shared_ptr<Clip> button)
    : shell(shell)
    , kind(kind)
    , look(std::move(button)) {
    if (const auto onOff = look->child<Clip>("onOff")) look = onOff;
}

void SoundSwitch::refresh() const {
    const AudioController& audio = shell.audioController;
    const bool on = kind == Kind::Music ? audio.musicOn() : audio.sfxOn();
    look->gotoAndStop(on ? 1 : 2);
}

void SoundSwitch::flip() const {
    AudioController& audio = shell.audioController;
    // This is the new state, the opposite of the present one; the sound and the tracked action
    // below follow it, such as "soundEffectsOff" when the effects are turned off.
    const bool on = !(kind == Kind::Music ? audio.musicOn() : audio.sfxOn());
    kind == Kind::Music ? audio.setMusicOn(on) : audio.setSfxOn(on);
    refresh();
    audio.playSFXSound(on ? "audioOn" : "audioOff");
    shell.trackEvent((kind == Kind::Music ? "music" : "soundEffects") +
                     std::string(on ? "On" : "Off"));
}
