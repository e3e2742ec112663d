// An Attendant is a silent speaker that can tell which sounds would be heard, by the names of their
// classes. Music that is wound like a tape goes by "tape".
#pragma once

#include "device/Speaker.h"
#include "stage/ClassSpace.h"

#include <set>

class Attendant : public Speaker {
public:
    using Names = std::set<std::string>;

    const ClassSpace* classes = nullptr; // of the game, before it makes a sound

    std::shared_ptr<SoundChannel> play(std::shared_ptr<const Sound> sound, double start,
                                       unsigned repeats, SoundMix mix) override;
    std::shared_ptr<SoundChannel> play(SoundGenerator generator, SoundMix mix) override;
    void advance(double seconds) override;

    Names sounding() const; // just now
    Names heard;            // at any time since this was emptied

    // Tracks of different pieces of music that have sounded together for longer than it takes one
    // to give way to the other. The numbered tracks of a level are parts of one piece.
    Names clashes;

private:
    struct Channel;

    std::shared_ptr<SoundChannel> watch(std::shared_ptr<SoundChannel> watched, std::string name,
                                        SoundMix mix);
    void listenForClashes(double seconds);

    const std::unique_ptr<Speaker> speaker = silentSpeaker();
    std::vector<std::shared_ptr<Channel>> channels;
    Names pieces;           // of music, that sound
    double piecesSince = 0; // seconds
};

// The name of the class that a sound is of.
std::string nameOf(const Sound& sound, const ClassSpace& classes);
