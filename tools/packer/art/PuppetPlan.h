// A PuppetPlan is what the recipe of a paper figure says: which pictures are pinned together where,
// and how they move. The recipe names the parts, the lowest first, and then the moves:
//
//     figure hero
//         part leg     hero/thigh  on body 4 -6       # NAME PICTURE on PARENT X Y
//         part shin    hero/shin   on leg 0 82 bends back
//         part foot    hero/shoe   on shin 0 76
//         part body    hero/shirt
//         mark hand on hand 0 10
//         rest         body 0 -170 0  leg 4
//         move walk 24 loops carries 220
//             1   foot 60 0 -15  arm 30
//             13  foot 60 0      arm -30
//             follow 12 foot2 foot arm2 arm           # the same, 12 frames later
//
// A key tells for a frame of the move how parts stand: by degrees, clockwise, from the direction of
// the part they hang on, or by X Y DEGREES on the ground. Only the part that carries all others can
// be placed so, and one that hangs on a part that bends: a foot that is set down takes its leg
// along, and stays where it is while the figure is carried on. `show LABEL` after a part chooses
// its picture. What a move does not mention is as the rest says.
//
// `move carry like walk` begins as a move that has come before; the parts that it mentions do what
// it says instead.
//
// `figure guard like hero scale 1.2` begins with all that the hero has; a part that is named again
// gets another picture.
#pragma once

#include "tools/packer/art/ClipRecipe.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

struct PuppetPlan {
    struct Joint {
        std::string name, symbol;
        int parent = -1;
        Point at;      // on the parent
        int bends = 0; // 1 clockwise, as a knee does, -1 the other way
    };

    struct Mark {
        int joint = 0;
        Point at;
    };

    // Where a part is and how it is turned.
    struct Stance {
        double x = 0, y = 0, turn = 0;
    };

    struct Key {
        int frame;
        Stance stance;
    };

    // What a part does in a move.
    struct Track {
        bool placed = false;
        std::vector<Key> keys;                  // in the order of their frames
        std::vector<std::pair<int, int>> shows; // from a frame on, this frame of its picture
    };
    using Tracks = std::map<int, Track>; // by joint

    struct MovePlan {
        Move move; // its frames counted from 1
        Tracks tracks;
    };

    std::vector<Joint> joints;
    std::map<std::string, Mark, std::less<>> marks;
    Tracks rest;
    std::vector<MovePlan> movePlans;
    double scale = 1;

    // `like` is the figure that the recipe begins with, if it names one.
    static PuppetPlan read(const DataNode& recipe, const PuppetPlan* like,
                           const ClipRecipe::Sources& sources);
};
