// An Act is one clip while it is directed: who is on the stage, who of them keeps to whom, and what
// they are told to do.
#pragma once

#include "tools/packer/theatre/Attachment.h"
#include "tools/packer/theatre/Gestures.h"
#include "tools/packer/theatre/Wardrobe.h"

#include <deque>
#include <map>

class Act {
public:
    Act(const Wardrobe& wardrobe, int frames);

    const Wardrobe& wardrobe;
    const int frames;
    std::deque<Role> roles;
    std::vector<Attachment> attachments;

    // Puts a role on the stage, where it stays from the first frame on. Things stand behind
    // figures, and among each other the later ones in front.
    Role& cast(std::string name, std::string symbol, const Moment& moment);

    // A role that is nowhere to be seen yet.
    Role& add(std::string name, std::string symbol, int layer);

    // Directions may speak of a role by another name too.
    void nickname(std::string name, std::string role) {
        nicknames[std::move(name)] = std::move(role);
    }

    // The latest of that name: a thing that has become something else is what it is now.
    Role* find(std::string_view name);

    // How far from the left a role is, or whom it keeps to.
    double whereabouts(const Role& role, int frame) const;

    // From a frame on the role keeps to nobody, and stays where it is.
    void release(Role& role, int frame);

    void perform(int frame, const Direction& direction);

    // An effect that no gesture explains moves the thing that it is named after, as "axeOut" does
    // an "axe".
    void stir(int frame, std::string_view effect);

    // Everything on the stage, the lowest part first.
    std::vector<Part> parts();

private:
    Role& summon(const std::string& name, const std::string& picture, const Direction& direction);
    void fillPauses();

    std::map<std::string, std::string, std::less<>> nicknames;
};
