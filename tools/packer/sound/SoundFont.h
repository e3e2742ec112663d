// A SoundFont is the box that all instruments come from.
#pragma once

#include "tools/packer/sound/Score.h"

#include <filesystem>
#include <fluidsynth.h>
#include <map>
#include <string>

class SoundFont {
public:
    explicit SoundFont(const std::filesystem::path& path);
    ~SoundFont();
    SoundFont(const SoundFont&) = delete;
    SoundFont& operator=(const SoundFont&) = delete;

    // A synthesiser in which nothing has sounded yet. It must be given back.
    fluid_synth_t* lend();
    void takeBack(fluid_synth_t* synth);

    // Puts the instrument on a channel of a synthesiser and tells whether it is a drum, which
    // always plays the same key.
    bool select(fluid_synth_t* synth, int channel, const Instrument& instrument);

private:
    struct Preset {
        int bank = 0, number = 0;
        bool ready = false;
    };

    fluid_settings_t* settings;
    fluid_synth_t* owner; // keeps the font and the presets that were used
    fluid_sfont_t* font = nullptr;
    std::map<std::string, Preset> presets;
};
