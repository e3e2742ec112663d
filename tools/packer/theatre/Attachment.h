// An Attachment is one role keeping to another: at its side, in its hand, or doing all that it
// does.
#pragma once

#include "tools/packer/theatre/Role.h"

class Act;

// A place on a role, which goes wherever the role does.
struct Spot {
    Role* role = nullptr;
    std::string mark; // the role's origin without one
    Point offset;     // from there, in the role's own units
};

struct Attachment {
    enum class Kind {
        Beside,   // has its origin at the spot, or its grip where that is a hand
        Hanging,  // has its hand at the spot
        Alike,    // does as the leader does
        Spanning, // reaches from the spot to the far one
    };

    Role* follower;
    Kind kind;
    Spot spot;
    int from, to;
    Spot farSpot;
    int lag = 0; // frames by which it is behind a leader that it is like

    Role* leader() const { return spot.role; }
    bool inHand() const { return kind == Kind::Beside && spot.mark == "hand"; }

    bool holds(const Role& role, int frame) const {
        return follower == &role && frame >= from && frame <= to;
    }

    // What becomes of the follower's own moment in a frame.
    Moment placed(Moment own, int frame, const Act& act) const;

private:
    void putBeside(Moment& moment, const Moment& leading, int frame, const Act& act) const;
    void takeInHand(Moment& moment, const Moment& leading, const Act& act) const;
    void stretch(Moment& moment, int frame, const Act& act) const;
};
