// The Orchestra plays scores and records them.
#pragma once

#include "data/Bytes.h"
#include "tools/packer/sound/ScoreReader.h"

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class SoundFont;

class Orchestra {
public:
    // `vocabulary` is the score that introduces what all others may play: assets/sounds/vocabulary.
    explicit Orchestra(const std::filesystem::path& soundFont, const DataNode& vocabulary = {});
    ~Orchestra();

    // Plays every sound of a score file: the name of its class, such as "SFX_birds" or "Mus_calm",
    // and its recording as Ogg Vorbis. The same text always gives the same bytes.
    std::vector<std::pair<std::string, Bytes>> play(const DataNode& file);

private:
    ScoreReader reader;
    std::unique_ptr<SoundFont> soundFont;
};
