// Idling is what figures do while nobody tells them anything: who is off the ground holds on, who
// stands for long begins to think, and stars dance round the head of who lies on the ground.
#pragma once

#include "tools/packer/art/Art.h"
#include "tools/packer/theatre/Role.h"

class Idling {
public:
    explicit Idling(Art& art)
        : art(art) {}

    // Between two moves off the ground the first goes on, or a climber keeps his grip. Who has
    // ground under his feet meanwhile is told to land.
    void holdOn(Role& figure) const;

    void ponder(Role& figure) const;
    void seeStars(const Role& figure, Role& stars) const;

private:
    // The frames from a given one on in which the figure plays a move and stays where it is.
    int lasting(const Role& figure, const Move* move, int from) const;

    Art& art;
};
