// A ScoreReader reads the texts of sounds. What one of them introduces, be it an instrument, a
// gesture or a tune, can be played by all that are read after it.
#pragma once

#include "tools/packer/sound/SoundText.h"

#include <vector>

class ScoreReader {
public:
    // The notes look at the reader's instruments.
    std::vector<Score> read(const DataNode& file);

private:
    void introduceInstrument(const DataNode& line);
    void introduceGesture(const DataNode& line);
    void introduceTune(const DataNode& line);

    Vocabulary vocabulary;
};
