// A ScoreRecorder plays one score on the synthesiser and records it.
#pragma once

#include "tools/packer/sound/Recording.h"
#include "tools/packer/sound/Score.h"
#include "tools/packer/sound/SoundFont.h"

class ScoreRecorder {
public:
    ScoreRecorder(SoundFont& soundFont, const Score& score);
    ~ScoreRecorder();
    ScoreRecorder(const ScoreRecorder&) = delete;
    ScoreRecorder& operator=(const ScoreRecorder&) = delete;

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
