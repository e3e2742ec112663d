// A Recital is one sound being played from its score.
#pragma once

#include "tools/packer/sound/Recording.h"
#include "tools/packer/sound/Score.h"
#include "tools/packer/sound/SoundFont.h"

class Recital {
public:
    Recital(SoundFont& soundFont, const Score& score);
    ~Recital();

    Recording record();

private:
    struct Tone {
        const Note* note;
        std::size_t start, end; // frames
        int channel, key;
    };

    Recording recordLoop();
    void play(std::size_t beginning);
    void playUntil(std::size_t frame);
    bool isSilent(std::size_t lastFrames) const;
    void begin(const Note& note, std::size_t start);
    void shape(const Tone& tone);

    SoundFont& soundFont;
    const Score& score;
    std::vector<const Note*> notes; // from the first to the last
    fluid_synth_t* synth;
    Recording recording;
    std::vector<Tone> sounding;
    int nextChannel = 0;
};
