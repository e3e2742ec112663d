// The CreditsVersion is the line of the credits that tells the game's version.
#pragma once

#include "stage/ClassSpace.h"

class CreditsVersion : public Node {
public:
    explicit CreditsVersion(const ClassSpace& classes);

    std::string version; // is written once, when the line is first shown

private:
    void write(const ClassSpace& classes);

    Listener firstShowing;
};
