// A Score is the text of a sound: an effect of a few notes or a whole track of music, played by
// General MIDI instruments. Nothing that sounds in the game was recorded.
#pragma once

#include "data/Bytes.h"
#include "data/DataNode.h"

#include <filesystem>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class Orchestra {
public:
    explicit Orchestra(const std::filesystem::path& soundFont);
    ~Orchestra();

    // Plays every sound of a score file: the name of its class, such as "SFX_birds" or "Mus_calm",
    // and its recording as Ogg Vorbis.
    std::vector<std::pair<std::string, Bytes>> play(const DataNode& score);

private:
    struct Instruments;
    std::unique_ptr<Instruments> instruments;
};
