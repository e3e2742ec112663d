// Idling is what figures do while nobody tells them anything: who stands for long begins to think,
// and stars dance round the head of who lies on the ground.
#pragma once

#include "tools/packer/art/Art.h"
#include "tools/packer/theatre/Role.h"

class Idling {
public:
    explicit Idling(Art& art)
        : art(art) {}

    void ponder(Role& figure) const;
    void seeStars(const Role& figure, Role& stars) const;

private:
    // The frames from a given one on in which the figure plays a move and stays where it is.
    int lasting(const Role& figure, const Move* move, int from) const;

    Art& art;
};
