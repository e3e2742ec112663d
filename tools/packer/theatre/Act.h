// An Act is one clip while it is directed: who is on the stage, who of them keeps to whom, and what
// they are told to do.
#pragma once

#include "tools/packer/theatre/Attachment.h"
#include "tools/packer/theatre/Direction.h"
#include "tools/packer/theatre/Wardrobe.h"

#include <deque>

// What somebody says, in a bubble that has no place yet.
struct Speech {
    Role* speaker;
    std::string mood, picture;
    int from, to;
};

// From a frame on somebody leaves a row of pictures behind him.
struct Trace {
    const Role* maker;
    std::string picture;
    int from;
    int lasts; // frames in which each picture fades; 0 when it stays
};

class Act {
public:
    struct Slot {
        double left, right;
        Role* first = nullptr; // what stands first in it
    };

    Act(const Wardrobe& wardrobe, int frames);

    const Wardrobe& wardrobe;
    const int frames;
    int rewindPoint = 0; // of an intro: the frame that is to look like what the player arranges
    std::deque<Role> roles;
    std::vector<Slot> slots;
    std::vector<Rect> scenery; // what the backdrops show besides their panels
    std::vector<Attachment> attachments;
    std::vector<Speech> speeches;
    std::vector<Trace> traces;

    // Puts a role on the stage, where it stays from the first frame on. Things stand behind
    // figures, and among each other the later ones in front.
    Role& cast(std::string name, std::string symbol, const Moment& moment);

    // A role that is nowhere to be seen yet.
    Role& add(std::string name, std::string symbol, int layer);

    // The latest of that name: a thing that has become something else is what it is now. What
    // stands first in a slot can be found as "slot2" too, or by where a role is in the frame, as
    // "hero:here", "hero:next" and "hero:previous". Of several with one name, "hero:alien" is the
    // nearest to him that is on the stage, and rather on his own floor than on another.
    Role* find(std::string_view name, int frame);

    // What there is to see of a role, with all that it keeps to and holds.
    Moment seen(const Role& role, int frame) const;
    Point placeOf(const Spot& spot, int frame) const;
    Rect boxOf(const Role& role, int frame) const; // empty while it isn't there

    const Attachment* attachmentOf(const Role& role, int frame) const;
    bool keepsTo(const Role& role, const Role& leader, int frame) const; // through others too

    // From a frame on the role keeps to nobody, and stays where it is.
    void release(Role& role, int frame);

    // From a frame on another role takes its place, in all that it keeps to and holds.
    void replace(Role& role, Role& next, int frame);

    void perform(int frame, const Direction& direction);

    // An effect that no gesture explains moves the thing that it is named after, as "axeOut" does
    // an "axe".
    void stir(int frame, std::string_view effect);

    // After the last direction. Adds what nobody has to tell, such as shadows and the places of
    // bubbles; from then on each role's own moments are what is seen.
    void finish();

    // Everything on the stage, the lowest part first.
    std::vector<Part> parts(const Role::SymbolOf& symbolOf) const;

private:
    Role& summon(const std::string& name, const std::string& picture, const Direction& direction);
    Role* findNear(const Role& role, std::string_view where, int frame);
    Role* findNearest(const Role& role, std::string_view name, int frame);
    bool holdsSomething(const Role& role, int frame) const;
    void settle();
};
