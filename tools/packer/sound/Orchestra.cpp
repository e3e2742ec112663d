/*
 * Makes finished sounds of a text: each score that the reader finds is recorded, trimmed unless it
 * loops, levelled and encoded, in that order.
 */
#include "tools/packer/sound/Orchestra.h"

#include "tools/packer/sound/Encoding.h"
#include "tools/packer/sound/Recording.h"
#include "tools/packer/sound/ScoreRecorder.h"
#include "tools/packer/sound/SoundFont.h"

Orchestra::Orchestra(const std::filesystem::path& soundFont, const DataNode& vocabulary)
    : soundFont(std::make_unique<SoundFont>(soundFont)) {
    // The scores it returns are dropped; what counts is what the reader remembers from it.
    reader.read(vocabulary);
}

Orchestra::~Orchestra() = default;

std::vector<std::pair<std::string, Bytes>> Orchestra::play(const DataNode& file) {
    std::vector<std::pair<std::string, Bytes>> sounds;
    for (const Score& score : reader.read(file)) {
        Recording recording = ScoreRecorder(*soundFont, score).record();
        // A loop must keep its exact length, or it would no longer meet its own beginning.
        if (!score.loops) trim(recording);
        // Trimming leaves nothing of a silent recording.
        if (recording.empty()) score.text->fail("something that can be heard");
        level(recording, score.isMusic, score.loud);
        sounds.emplace_back(score.name, encode(recording));
    }
    return sounds;
}
