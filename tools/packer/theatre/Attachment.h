// An Attachment is one role keeping to another: at its side, in its hand, or doing all that it
// does.
#pragma once

#include "tools/packer/art/Art.h"
#include "tools/packer/theatre/Role.h"

struct Attachment {
    Role* follower;
    Role* leader;
    std::string mark; // the place on the leader; its origin without one
    double dx, dy;    // from there
    int from, to;
    bool alike = false; // the follower does as the leader does

    bool holds(const Role& role, int frame) const {
        return follower == &role && frame >= from && frame <= to;
    }

    // Puts the follower where it belongs in all these frames.
    void keep(Art& art) const;

private:
    void copy(Moment& moment, const Moment& leading) const;
    void hold(Moment& moment, const Moment& leading, Art& art) const;
};
