// A Landmark is a button by which a test can tell on the screen where the game is. Its place and
// its look are taken from a rehearsal, so it can be drawn anew without a change to the test.
#pragma once

#include "rehearsal/Rehearsal.h"

class Landmark {
public:
    // Lets the rehearsal go on until the button of that name shows.
    Landmark(Rehearsal& rehearsal, const std::string& name);

    Point place() const { return middle; }
    bool isIn(const Bytes& picture) const;

private:
    Point middle;
    Bytes rehearsed; // the whole picture
};
