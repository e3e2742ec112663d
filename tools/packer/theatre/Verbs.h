// The verbs of stage directions. Places.h tells how a PLACE and a Y are written.
//
//     at PLACE [Y]                  stands there from now on
//     to PLACE [Y] [in FRAMES]      goes there
//     reach PLACE [Y]               has gone there by now, in the steps that could be heard
//     visit PLACE [Y]               the same, unless it has been there before
//     touches PLACE [Y] [in FRAMES] has gone so near by now that its hand is there, for so long
//     step                          can be heard walking
//     glides PLACE [Y] [in FRAMES]  is carried there, without a step
//     flies PLACE [Y] [in FRAMES] [high UNITS]    in an arc
//     lands PLACE [Y] [in FRAMES] [high UNITS]    has flown there by now, since it last arrived
//     passes ROLE.MARK... in FRAMES is carried through all these marks, at an even pace
//     circles PLACE Y [in FRAMES]   once round that point, as in a looping
//     drop [Y] [in FRAMES]          falls
//     rolls                         turns as a wheel does, wherever it goes from now on
//     trails [in FRAMES]            is followed by paler pictures of itself
//     traces PICTURE [in FRAMES]    leaves a row of these wherever it goes from now on; each stays,
//                                   or fades in so many frames
//
//     by ROLE [MARK] [DX DY]        stays at another role's side, or in its hand, from now on. A
//                                   hand takes a picture by its mark "grip", and swings one by its
//                                   mark "hilt"
//     hangs ROLE [MARK] [DX DY]     from there, by its hands
//     like ROLE [DX DY]             does all that another role does, beside it
//     spans ROLE.MARK ROLE.MARK     as a rope does, which is drawn from its origin to the right
//     alone                         and no longer
//     behind ROLE, front ROLE       stands right behind it, or before it, from now on
//     behind, front                 of everybody, in the whole clip
//
//     looks left | right
//     says FACE [in FRAMES]         in a bubble, and with its own face; any picture can be said too
//     feels FACE [in FRAMES]        with its own face alone
//     is SYMBOL                     comes by that name, where the next directions put it
//     becomes SYMBOL
//     shows LABEL                   the frame of that name
//     plays                         all its frames, one after the other
//     appear, vanish [in FRAMES]    fading
//     swell, shrink [in FRAMES]     from nothing, to nothing
//     enter, leave [PLACE [Y]]      through a portal
//     size TIMES, tall TIMES, turn DEGREES [in FRAMES]    as it is drawn, but so large, so high,
//                                   turned so far
//     hop [HEIGHT], topple [DEGREES], spin [ROUNDS], grow SIZE, shake
//     any move of the figure, such as jump or take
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
