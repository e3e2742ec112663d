/*
 * Wraps the channels of a silent speaker in ones that carry a name and the volume last set, so
 * that a test can ask what would be heard. Both kinds of play go through watch, which lists the
 * wrapper and hands it out. A channel that ends or is stopped is merely marked as over; advance
 * takes it off the list once the speaker has moved on.
 */
#include "story/Attendant.h"

#include <utility>

namespace {

constexpr double longestCrossFade = 3.5; // in seconds

} // namespace

struct Attendant::Channel : SoundChannel {
    double position() const override { return watched->position(); }
    void setMix(SoundMix mix) override { volume = mix.volume; }
    void stop() override {
        watched->stop();
        over = true;
    }

    std::shared_ptr<SoundChannel> watched;
    std::string name;
    double volume = 0;
    bool over = false;
};

std::shared_ptr<SoundChannel> Attendant::play(std::shared_ptr<const Sound> sound, double start,
                                              unsigned repeats, SoundMix mix) {
    // The sound is copied, not moved, as nameOf reads it in the same call and the arguments are
    // evaluated in no fixed order.
    return watch(speaker->play(sound, start, repeats, mix), nameOf(*sound, *classes), mix);
}

std::shared_ptr<SoundChannel> Attendant::play(SoundGenerator generator, SoundMix mix) {
    return watch(speaker->play(std::move(generator), mix), "tape", mix);
}

std::shared_ptr<SoundChannel> Attendant::watch(std::shared_ptr<SoundChannel> watched,
                                               std::string name, SoundMix mix) {
    if (!watched) return nullptr;
    Channel& channel = *channels.emplace_back(std::make_shared<Channel>());
    channel.watched = std::move(watched);
    channel.name = std::move(name);
    channel.setMix(mix);
    channel.watched->onEnd = [&channel] {
        channel.over = true;
        if (channel.onEnd) channel.onEnd();
    };
    return channels.back();
}

void Attendant::advance(double seconds) {
    // Noted before the speaker moves on, as a sound that ends within this step was still heard.
    heard.merge(sounding());
    listenForClashes(seconds);
    speaker->advance(seconds);
    std::erase_if(channels, [](const auto& channel) { return channel->over; });
}

Attendant::Names Attendant::sounding() const {
    Names names;
    for (const auto& channel : channels)
        if (!channel->over && channel->volume > 0) names.insert(channel->name);
    return names;
}

void Attendant::listenForClashes(double seconds) {
    Names now;
    // Mus_a_1 and Mus_a_2 both become Mus_a. Without a second underscore the whole name is kept.
    for (const std::string& name : sounding())
        if (name.starts_with("Mus_")) now.insert(name.substr(0, name.find('_', 4)));
    // The time starts again from 0 when a piece joins or leaves. In steps of 0.5 seconds, a pair
    // first seen now is at 3.5 after seven steps, which is still allowed, and clashes at 4.
    piecesSince = std::exchange(pieces, now) == now ? piecesSince + seconds : 0;
    if (now.size() > 1 && piecesSince > longestCrossFade) clashes.merge(now);
}

std::string nameOf(const Sound& sound, const ClassSpace& classes) {
    for (const std::string& name : classes.names())
        if (classes.sound(name).get() == &sound) return name;
    return "?";
}
