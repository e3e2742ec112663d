// An Act is one clip while it is directed: who is on the stage, and what they do from frame to
// frame.
//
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

#include "tools/packer/theatre/Gestures.h"
#include "tools/packer/theatre/Role.h"
#include "tools/packer/theatre/Wardrobe.h"

#include <deque>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Act {
public:
    Act(const Wardrobe& wardrobe, int frames);

    // Puts a role on the stage, where it stays from the first frame on. Things stand behind
    // figures, and among each other the later ones in front.
    Role& cast(std::string name, std::string symbol, const Moment& moment);

    // Directions may speak of a role by another name too.
    void nickname(std::string name, std::string role) {
        nicknames[std::move(name)] = std::move(role);
    }

    void perform(int frame, const Direction& direction);

    // An effect that no gesture explains moves the thing that it is named after, as "axeOut" does
    // an "axe".
    void stir(int frame, std::string_view effect);

    // Everything on the stage, the lowest part first.
    std::vector<Part> parts();

private:
    // One role keeps to another, or to a mark on it.
    struct Bond {
        Role* follower;
        Role* leader;
        std::string mark;
        double dx, dy;
        int from, to;
        bool alike = false; // the follower does as the leader does
    };

    // Where a direction sends a role, and in how many frames if it says so.
    struct Target {
        double x, y;
        int frames;
    };

    using Verb = void (Act::*)(Role&, int frame, const Direction&);
    static const std::map<std::string, Verb, std::less<>> verbs;

    Role* find(std::string_view name);
    Role& summon(const std::string& name, const std::string& picture, const Direction& direction);
    Target target(const Role& role, int frame, const Direction& direction);
    double place(const std::string& word, int frame, const Direction& direction);
    double whereabouts(const Role& role, int frame) const;
    const Move* move(const Role& role, std::string_view name) const;

    void rest(Role& role, int frame);
    void play(Role& role, int frame, const Move& move);
    void walk(Role& role, const std::vector<int>& when, const Target& target);
    // Behind the one who travels, unless a portal stands there already.
    void openPortal(const Role& traveller, int frame, int from, int to);
    void fall(Role& role, int frame, double to);
    void layDown(const Role& role, int frame);
    void fly(Role& role, int frame, int length, const Target& target);
    void keep(const Bond& bond);
    void keepInSight(const Role& bubble, Moment& moment);
    void fillPauses();

    void at(Role&, int, const Direction&);
    void to(Role&, int, const Direction&);
    void reach(Role&, int, const Direction&);
    void glides(Role&, int, const Direction&);
    void visit(Role&, int, const Direction&);
    void step(Role&, int, const Direction&);
    void by(Role&, int, const Direction&);
    void like(Role&, int, const Direction&);
    void alone(Role&, int, const Direction&);
    void looks(Role&, int, const Direction&);
    void says(Role&, int, const Direction&);
    void shows(Role&, int, const Direction&);
    void plays(Role&, int, const Direction&);
    void appear(Role&, int, const Direction&);
    void vanish(Role&, int, const Direction&);
    void swell(Role&, int, const Direction&);
    void shrink(Role&, int, const Direction&);
    void enter(Role&, int, const Direction&);
    void leave(Role&, int, const Direction&);
    void flies(Role&, int, const Direction&);
    void lands(Role&, int, const Direction&);
    void circles(Role&, int, const Direction&);
    void drop(Role&, int, const Direction&);
    void hop(Role&, int, const Direction&);
    void topple(Role&, int, const Direction&);
    void spin(Role&, int, const Direction&);
    void size(Role&, int, const Direction&);
    void turn(Role&, int, const Direction&);
    void grow(Role&, int, const Direction&);
    void shake(Role&, int, const Direction&);
    void becomes(Role&, int, const Direction&);
    void behind(Role&, int, const Direction&);
    void front(Role&, int, const Direction&);

    const Wardrobe& wardrobe;
    Art& art;
    const int frames;
    std::deque<Role> roles;
    std::map<std::string, std::string, std::less<>> nicknames;
    std::map<const Role*, std::vector<int>> steps; // when each could be heard walking
    std::set<std::pair<const Role*, std::string>> visited;
    std::map<const Role*, int> settled; // since when each stands where it stands
    std::vector<Bond> bonds;
};
