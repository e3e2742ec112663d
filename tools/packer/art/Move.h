// A Move is a stretch of a symbol's frames in which it does something, such as "walk".
#pragma once

#include <algorithm>
#include <string>

struct Move {
    std::string name;
    int from = 1, to = 1;
    bool loops = false;
    double carries = 0; // how far the figure gets while the move plays once

    int length() const { return to - from + 1; }

    // What shows so many frames after the move has begun. One that doesn't loop stays at its end.
    int frameAfter(int passed) const {
        return from + (loops ? passed % length() : std::min(passed, length() - 1));
    }
};
