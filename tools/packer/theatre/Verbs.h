// The verbs of stage directions:
//
//     at PLACE [Y]                  stands there from now on
//     to PLACE [Y] [in FRAMES]      goes there
//     reach PLACE [Y]               has gone there by now, in the steps that could be heard
//     visit PLACE [Y]               the same, unless it has been there before
//     step                          can be heard walking
//     glides PLACE [Y] [in FRAMES]  is carried there, without a step
//     by ROLE [MARK] [DX DY]        stays at another role's side, or in its hand, from now on
//     like ROLE [DX DY]             does all that another role does, beside it
//     alone                         and no longer
//     looks left | right
//     says FACE                     in a bubble
//     is SYMBOL                     comes by that name, where the next directions put it
//     shows LABEL                   the frame of that name
//     plays                         all its frames, one after the other
//     appear, vanish [in FRAMES]    fading
//     swell, shrink [in FRAMES]     from nothing, to nothing
//     enter, leave [PLACE [Y]]      through a portal
//     flies PLACE [Y] [in FRAMES]   in an arc
//     lands PLACE [Y] [in FRAMES]   has flown there by now, since it last arrived
//     circles PLACE Y [in FRAMES]   once round that point, as in a looping
//     size TIMES, turn DEGREES      as it is drawn, but so large, and turned so far
//     drop [Y], hop [HEIGHT], topple [DEGREES], spin [ROUNDS], grow SIZE, shake
//     becomes SYMBOL
//     behind, front                 stands behind or in front of everybody, as a new backdrop does
//     any move of the figure, such as jump or take
//
// A PLACE is a number of units from the left or the name of a role, with an offset as in "door-80".
// What stands first in a slot has the slot's name as well: "slot3 hop".
#pragma once

#include "tools/packer/theatre/Act.h"

// What a role is told to do, and from which frame on.
struct Task {
    Act& act;
    Role& role;
    int frame;
    const Direction& direction;
};

// False when there is no such verb.
bool carryOut(std::string_view verb, const Task& task);
