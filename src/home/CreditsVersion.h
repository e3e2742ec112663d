// The CreditsVersion is the line of the credits that tells the game's version.
#pragma once

#include "stage/ClassSpace.h"

class CreditsVersion : public Node {
public:
    CreditsVersion(const ClassSpace& classes, const std::string& version);
};
