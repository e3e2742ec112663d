// A ClipRecipe puts symbols together into a clip, the lowest first:
//
//     clip door 30
//         house/frame                      # SYMBOL X Y, at the origin without them
//         house/leaf 40 0 as leaf          # the name by which the game asks for the part
//             12  scale 0.2 1 soft         # its pose from frame 12 on
//         emoji/star 0 -300 in 12 30       # there in these frames only
//         label open 12
//         move opens 1 12                  # a stretch of frames with a name; "loops" may follow
//         mark hand 60 -90
//         once                             # stops in its last frame
//
// `wide 300` stretches a part to that width. A panel's parts can be left out of panels that are too
// narrow for them, with `over 700`, or too wide, with `under 700`.
//
// A clip that shows one of several things at a time lists them, each under the label of its frame;
// what stands beside them belongs to every frame:
//
//     clip hero/head
//         hero/skull
//         frame happy hero/smile 40 -30
//         frame sad hero/tear 40 -30
//
// Such a clip, and one with moves, stands still until it is told which frame to show; any other
// plays by itself.
//
// A pose is X Y and any of: scale S or scale X Y, turn DEGREES, flip, alpha A, show FRAME of the
// part, counted from a label in `show jump 24`. What it does not say stays as it was. It changes
// evenly into the next pose unless it says soft, speeding, slowing or jump. From a pose that says
// `plays walk` on, a figure does this until it plays something else.
#pragma once

#include "data/DataNode.h"
#include "stage/Geometry.h"
#include "stage/Timeline.h"
#include "tools/packer/art/Move.h"

#include <functional>
#include <map>

class ClipRecipe {
public:
    // Where names in a recipe lead to. All fail at the line when there is no such thing.
    struct Sources {
        std::function<std::string(const std::string& name, const DataNode& line)> symbol;
        std::function<int(const std::string& symbol, const std::string& label, const DataNode&)>
            frame;
        std::function<double(const std::string& symbol)> width;
        std::function<Move(const std::string& symbol, const std::string& name, const DataNode&)>
            move;
    };

    // `panel` is the width that a panel's recipe is wanted for.
    ClipRecipe(const DataNode& recipe, double panel, const Sources& sources);

    Timeline timeline;
    std::vector<Move> moves;
    std::map<std::string, Point, std::less<>> marks;

private:
    bool readSetting(const DataNode& line);
    void stop(int frame);
};
