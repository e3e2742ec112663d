// A DropDown hangs at the edge of the title screen: a round toggle, from behind which more buttons
// come out at a press and go back at the next. Its clip plays both ways and rests in between.
#pragma once

#include "screen/GameShell.h"

class DropDown {
public:
    // `sound` is how the names of its two effects begin.
    DropDown(const GameShell& shell, std::shared_ptr<Clip> clip, std::string sound);

    const std::shared_ptr<Clip> clip;

    void close(); // at once

private:
    void toggle();
    void rest(); // in the frames that end a way
    void stateOpen();
    void stateClosed();

    const GameShell& shell;
    const std::string sound;
    const NodeRef button;
    bool closed = true;
    std::vector<Listener> listeners;
};
