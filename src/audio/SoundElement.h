// A SoundElement is an effect or a music track by its name, with the one voice that it has: started
// again, it cuts itself off.
//
// It sounds at the product of three volumes from 0 to 1: the sound's own, the one that fades move,
// and the one of the music's or the effects' switch.
#pragma once

#include "audio/TapeSound.h"
#include "device/Speaker.h"
#include "stage/Tweens.h"

#include <string>

class SoundElement {
public:
    // A loop count that means until stopped.
    static constexpr unsigned INFINITE_LOOPS = 999999999;

    SoundElement(std::string name, std::shared_ptr<const Sound> sound, Speaker& speaker,
                 double soundVolume = 1);
    ~SoundElement();
    SoundElement(const SoundElement&) = delete;
    SoundElement& operator=(const SoundElement&) = delete;

    const std::string name;
    std::shared_ptr<const Sound> sound; // none in a cleared element
    bool sync = false;                  // a track that starts in step with the others
    bool withPicture = false;           // an effect of something that is seen to happen in a clip
    TweenRef tween;                     // the fade that moves the volume

    // The channel of the last start, which keeps its place, in milliseconds, when it is over; none
    // before the first, or when none was free. A new one cuts the old one off.
    const std::shared_ptr<SoundChannel>& soundChannel() const { return channel; }
    void setSoundChannel(std::shared_ptr<SoundChannel> next);
    double position() const { return soundChannel() ? soundChannel()->position() : 0; }

    double soundVolume() const { return ownVolume; }
    double volume() const { return fadeVolume; }
    double mainVolume() const { return switchVolume; }
    double realVolume() const { return ownVolume * fadeVolume * switchVolume; }
    double pan() const { return side; } // from -1 at the left to 1 at the right
    void setSoundVolume(double volume);
    void setVolume(double volume);
    void setMainVolume(double volume);
    void setPan(double pan);

    // Starts the sound, `startTime` milliseconds into it. From part-way on it sounds to its end, or
    // until stopped when it loops so or keeps step with others.
    void play(bool loop, unsigned numLoops = INFINITE_LOOPS, double startTime = 0);
    void stop();
    void pause();
    void resume();

    // Ends the element for good: whatever is still asked of it does nothing.
    void clear();

    bool playing() const { return on; } // a paused element too
    bool paused() const { return held; }
    bool looping() const { return endless; }

    // The sound as a tape that is wound, backwards or forwards. The first moment of it can be
    // prepared a frame ahead. Meanwhile the element is paused; it resumes where the tape has got.
    void prepareReverseBuffer() { prepare(Winding::Back); }
    void prepareFastForwardBuffer() { prepare(Winding::Forward); }
    void reverse() { wind(Winding::Back); }
    void fastForward() { wind(Winding::Forward); }
    void reverseIfPreparedBuffer() { preparedTape ? reverse() : pause(); }
    void fastForwardIfPreparedBuffer() { preparedTape ? fastForward() : pause(); }
    void rwffStop();
    void rwffPause(); // the tape stays prepared
    bool rwffing() const { return rwffSoundPlayer != nullptr; }

    std::shared_ptr<TapeSound> rwffSoundPlayer; // while it is wound

private:
    void start(double from, unsigned repeats);
    void silence();
    void updateSoundChannel();
    SoundMix transform() const;
    SoundMix rwffChannelTransform() const;
    void prepare(Winding winding);
    void wind(Winding winding);

    Speaker& speaker;
    std::shared_ptr<SoundChannel> channel;
    double ownVolume, fadeVolume = 1, switchVolume = 1, side = 0;
    bool on = false, held = false, endless = false;
    double pausePosition = 0;

    std::shared_ptr<TapeSound> preparedTape; // waits for its start
    std::shared_ptr<SoundChannel> rwffChannel;
};
