/*
 * Gives each started sound a Voice and moves all of them on as the game's time passes. `advance`
 * turns seconds into whole frames, hands the mix to a listener if there is one, feeds the voices
 * and reports ends last. The kinds of speaker differ only in their output: loudspeakers, none, or
 * memory with a listener.
 */
#include "device/Speaker.h"

#include "device/Log.h"
#include "device/Voice.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int mostVoices = 32;

using Listener = std::function<void(std::span<const SoundFrame>)>;

// The queues of the voices refer to `output`, so it may be destroyed only after they have let go
// of it.
class VoiceSpeaker : public Speaker {
public:
    explicit VoiceSpeaker(std::unique_ptr<SoundOutput> output, Listener listener = {})
        : output(std::move(output))
        , listener(std::move(listener)) {}

    ~VoiceSpeaker() override { closeOutput(); }

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override {
        return play(SoundStream(std::move(sound), start, repeats), mix);
    }

    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override {
        return play(SoundStream(std::move(generator)), mix);
    }

    void advance(double seconds) override {
        if (output && !output->connected()) {
            debugLog("The sound output is gone: the game goes on without sound");
            closeOutput();
        }
        owed += seconds * soundFramesPerSecond;
        // Goes in steps of at most one piece, so that queues are refilled before they run dry: 0.1
        // seconds are 4410 frames, taken as 4096 and 314. Rounding is carried over: 735.6 frames
        // play as 736 and leave -0.4 for the next time.
        while (owed >= 0.5) {
            const auto frames = std::min<std::int64_t>(std::llround(owed), SoundQueue::pieceFrames);
            owed -= frames;
            // The voices were fed when they started or last advanced. Mixing comes first and makes
            // room for what they add now.
            if (listener) record(frames);
            for (const auto& voice : voices) voice->advance(frames);
        }
        reportEnds();
    }

private:
    std::shared_ptr<SoundChannel> play(SoundStream stream, SoundMix mix) {
        const auto playing = [](const auto& voice) { return voice->playing(); };
        // Voices that are stopped and only fading out don't take up a place.
        if (std::ranges::count_if(voices, playing) >= mostVoices) return nullptr;
        return voices.emplace_back(std::make_shared<Voice>(std::move(stream), mix, output.get()));
    }

    void record(std::size_t frames) {
        mixed.resize(frames);
        output->mix(mixed);
        listener(mixed);
    }

    // What is told of an end may start and stop other sounds.
    void reportEnds() {
        // A callback that starts a sound adds to `voices`, which must not happen while that list
        // is walked through. The list here also keeps each voice alive during its call.
        std::vector<std::shared_ptr<Voice>> finished;
        std::erase_if(voices, [&](const auto& voice) {
            if (voice->finished()) finished.push_back(voice);
            return voice->finished();
        });
        for (const auto& voice : finished) voice->reportEnd();
    }

    // Whoever keeps a channel for longer can still ask how far it got.
    void closeOutput() {
        // A voice leaves the list only once its queue is gone, so this reaches every queue that
        // still needs the output.
        for (const auto& voice : voices) voice->leaveOutput();
        output.reset();
    }

    std::unique_ptr<SoundOutput> output; // none when nothing is to be heard
    Listener listener;
    std::vector<SoundFrame> mixed;
    std::vector<std::shared_ptr<Voice>> voices;
    double owed = 0; // frames of the time that has passed, not yet played
};

} // namespace

std::unique_ptr<Speaker> openSpeaker() {
    auto output = SoundOutput::loudspeakers();
    if (!output) debugLog("No sound output could be opened: the game plays without sound");
    return std::make_unique<VoiceSpeaker>(std::move(output));
}

std::unique_ptr<Speaker> silentSpeaker() {
    return std::make_unique<VoiceSpeaker>(nullptr);
}

std::unique_ptr<Speaker> recordingSpeaker(Listener listener) {
    return std::make_unique<VoiceSpeaker>(SoundOutput::memory(), std::move(listener));
}
