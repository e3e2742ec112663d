/*
 * Loads a sound font once and shares it among synthesisers that are each lent for a while. The
 * constructor gives the font to `owner` and lists its presets by name; select then looks an
 * instrument up there and puts it on a channel. Whatever lend gives must go through takeBack
 * before the SoundFont is destroyed, because the font belongs to `owner`.
 */
#include "tools/packer/sound/SoundFont.h"

#include "data/DataError.h"

SoundFont::SoundFont(const std::filesystem::path& path)
    : settings(new_fluid_settings()) {
    // Warnings of the library are dropped.
    fluid_set_log_function(FLUID_WARN, nullptr, nullptr);
    fluid_settings_setnum(settings, "synth.sample-rate", 44100);
    fluid_settings_setnum(settings, "synth.gain", 4);
    fluid_settings_setint(settings, "synth.midi-channels", 240); // 255 stands for none
    fluid_settings_setint(settings, "synth.chorus.active", 0);
    // Samples are loaded when a preset is selected, not with the font, which is why select pins
    // the presets it uses.
    fluid_settings_setint(settings, "synth.dynamic-sample-loading", 1);
    fluid_settings_setnum(settings, "synth.reverb.room-size", 0.5);
    fluid_settings_setnum(settings, "synth.reverb.damp", 0.4);
    fluid_settings_setnum(settings, "synth.reverb.width", 0.8);
    fluid_settings_setnum(settings, "synth.reverb.level", 0.9);
    owner = new_fluid_synth(settings);

    const int id = fluid_synth_sfload(owner, path.c_str(), 0);
    if (id == FLUID_FAILED) {
        // The destructor doesn't run when a constructor throws, so both are freed here, the
        // synthesiser before the settings it was made from.
        delete_fluid_synth(owner);
        delete_fluid_settings(settings);
        throw DataError(path.string() + " can't be read as a sound font");
    }
    font = fluid_synth_get_sfont_by_id(owner, id);
    // If two presets share a name, the later one is kept.
    fluid_sfont_iteration_start(font);
    while (fluid_preset_t* preset = fluid_sfont_iteration_next(font))
        presets[fluid_preset_get_name(preset)] = {fluid_preset_get_banknum(preset),
                                                  fluid_preset_get_num(preset)};
}

SoundFont::~SoundFont() {
    delete_fluid_synth(owner);
    delete_fluid_settings(settings);
}

fluid_synth_t* SoundFont::lend() {
    fluid_synth_t* const synth = new_fluid_synth(settings);
    // Every channel would else begin as a piano, and unpacking that takes a second.
    for (int channel = 0; channel < fluid_synth_count_midi_channels(synth); ++channel)
        fluid_synth_unset_program(synth, channel);
    fluid_synth_add_sfont(synth, font);
    return synth;
}

void SoundFont::takeBack(fluid_synth_t* synth) {
    // The font has to be taken out first, or deleting this synthesiser would delete the font that
    // `owner` still uses.
    fluid_synth_remove_sfont(synth, font);
    delete_fluid_synth(synth);
}

bool SoundFont::select(fluid_synth_t* synth, int channel, const Instrument& instrument) {
    constexpr int drumBank = 128;
    const auto found = presets.find(instrument.preset);
    if (found == presets.end())
        instrument.line.fail("a preset of the sound font, not " + instrument.preset);

    Preset& preset = found->second;
    const int id = fluid_sfont_get_id(font);
    // Otherwise its samples would be unpacked again for every sound.
    if (!preset.ready) fluid_synth_pin_preset(owner, id, preset.bank, preset.number);
    // Pinning is done in `owner`, so it outlasts the synthesiser at hand and is needed once for
    // each preset.
    preset.ready = true;
    fluid_synth_program_select(synth, channel, id, preset.bank, preset.number);
    return preset.bank == drumBank;
}
