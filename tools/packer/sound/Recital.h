// A Recital is one sound being played from its score.
#pragma once

#include "tools/packer/sound/Recording.h"
#include "tools/packer/sound/Score.h"
#include "tools/packer/sound/SoundFont.h"

class Recital {
public:
    Recital(SoundFont& soundFont, const Score& score);
    ~Recital();
    Recital(const Recital&) = delete;
    Recital& operator=(const Recital&) = delete;

    Recording record();

private:
    static constexpr std::size_t never = std::size_t(-1);

    struct Tone {
        const Note* note;
        std::size_t start, end; // frames
        int channel, key;
        int bend = -1, expression = -1; // as the synthesiser was last told
    };

    Recording recordLoop();
    void play(std::size_t beginning, std::size_t end = never);
    void playUntil(std::size_t frame);
    bool isSilent(std::size_t lastFrames) const;
    void begin(const Note& note, std::size_t start);
    void shape(Tone& tone);

    SoundFont& soundFont;
    const Score& score;
    std::vector<const Note*> notes; // from the first to the last
    fluid_synth_t* synth;
    Recording recording;
    std::vector<Tone> sounding;
    int nextChannel = 0;
};
