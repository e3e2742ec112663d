// A SoundSwitch turns the music or the sound effects on and off. Its button shows frame 1 while
// they are on and frame 2 while they are off, or has a child `onOff` that does.
#pragma once

#include "screen/GameShell.h"

class SoundSwitch {
public:
    enum class Kind { Music, Effects };

    SoundSwitch(const GameShell& shell, Kind kind, std::shared_ptr<Clip> button);

    void refresh() const; // after it may have been switched elsewhere
    void flip() const;

private:
    const GameShell& shell;
    const Kind kind;
    std::shared_ptr<Clip> look;
};
