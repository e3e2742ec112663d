// A TestSpeaker plays nothing, but each of its channels can be looked at, the ended ones too.
#pragma once

#include "device/Speaker.h"

#include <algorithm>
#include <cmath>
#include <vector>

// Channels run on a clock that moves only in advance, so a test decides when a sound ends. Its
// members are open, and tests also set `at` directly to move a channel to another place.
struct TestSpeaker : Speaker {
    struct Channel : SoundChannel {
        double position() const override { return at; }
        void setMix(SoundMix newMix) override { mix = newMix; }
        // Does not call onEnd, which is kept for sounds that run out by themselves.
        void stop() override { sounding = false; }

        std::shared_ptr<const Sound> sound;
        SoundGenerator generator;
        // In milliseconds. `start` stays as it was given, while `at` moves with time.
        double start = 0, at = 0;
        unsigned repeats = 0;
        SoundMix mix;
        bool sounding = true;
    };

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override {
        return add(std::move(sound), nullptr, start, repeats, mix);
    }
    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override {
        return add(nullptr, std::move(generator), 0, 0, mix);
    }

    void advance(double seconds) override {
        // Goes over a copy, because onEnd may start another sound, and adding it to `channels`
        // would upset a loop over the list itself.
        for (const auto& channel : std::vector(channels)) {
            if (!channel->sounding) continue;
            channel->at += seconds * 1000;
            if (channel->generator) {
                // As many frames as the time needs, 735 for a sixtieth of a second at 44,100 per
                // second. They are thrown away, but asking for them moves the generator on.
                std::vector<SoundFrame> frames(std::lround(seconds * soundFramesPerSecond));
                channel->generator(frames);
            } else if (channel->at >= channel->sound->milliseconds()) {
                // Handles one end per call, so a step longer than the sound leaves `at` beyond the
                // length until later calls. Tests should step by no more than one length.
                end(*channel);
            }
        }
    }

    // Needs at least one started channel, ended or not.
    Channel& last() { return *channels.back(); }
    auto sounding() const {
        return std::ranges::count_if(channels, [](const auto& each) { return each->sounding; });
    }

    std::vector<std::shared_ptr<Channel>> channels; // all that were ever started
    bool full = false;                              // no channel is free

private:
    std::shared_ptr<SoundChannel> add(std::shared_ptr<const Sound> sound, SoundGenerator generator,
                                      double start, unsigned repeats, SoundMix mix) {
        // A full speaker adds nothing to the list and returns null in place of a channel.
        if (full) return nullptr;
        auto channel = std::make_shared<Channel>();
        channel->sound = std::move(sound);
        channel->generator = std::move(generator);
        channel->start = channel->at = start;
        channel->repeats = repeats;
        channel->mix = mix;
        channels.push_back(channel);
        return channel;
    }

    static void end(Channel& channel) {
        const double length = channel.sound->milliseconds();
        if (channel.repeats > 0) {
            --channel.repeats;
            // Keeps what went beyond the end: at 61 seconds of a one-minute sound the next round
            // is already at 1 second. Endless repeats are counted down as well, so `repeats` is as
            // given only until the first end.
            channel.at -= length;
            return;
        }
        channel.at = length;
        // Set before the callback, so that whoever looks at the speaker from onEnd finds this
        // channel already ended.
        channel.sounding = false;
        if (channel.onEnd) channel.onEnd();
    }
};
