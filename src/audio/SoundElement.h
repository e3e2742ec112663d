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
    bool sync = false; // a track that starts in step with the others
    TweenRef tween;    // the fade that moves the volume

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

    // Milliseconds into the sound; a sound that no longer plays keeps its last place.
    double position() const;

    // The sound as a tape that is wound, backwards or forwards. The first moment of it can be
    // prepared a frame ahead. Meanwhile the element is paused; it resumes where the tape has got.
    void prepareReverseBuffer() { prepare(Winding::Back); }
    void prepareFastForwardBuffer() { prepare(Winding::Forward); }
    void reverse() { wind(Winding::Back); }
    void fastForward() { wind(Winding::Forward); }
    void reverseIfPreparedBuffer() { preparedTape ? reverse() : pause(); }
    void fastForwardIfPreparedBuffer() { preparedTape ? fastForward() : pause(); }
    void rwffStop();
    bool rwffing() const { return tape != nullptr; }

private:
    void start(double from, unsigned repeats);
    void silence();
    void mix();
    void prepare(Winding winding);
    void wind(Winding winding);

    std::shared_ptr<const Sound> sound; // none in a cleared element
    Speaker& speaker;
    std::shared_ptr<SoundChannel> channel; // the last one, or none when none was free
    double ownVolume, fadeVolume = 1, switchVolume = 1, side = 0;
    bool on = false, held = false, endless = false;
    double pausePosition = 0;

    std::shared_ptr<TapeSound> preparedTape; // waits for its start
    std::shared_ptr<TapeSound> tape;         // is being wound
    std::shared_ptr<SoundChannel> tapeChannel;
};
