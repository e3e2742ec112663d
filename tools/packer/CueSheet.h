// A CueSheet is what a level's `cues` file says: the length of every clip and what it does in which
// frame. The file is made of paragraphs, each a line with its own lines below it:
//
//     keys full                   # how clips are named: compact (as without this line), play or
//     full sounds ball square          # what slide 1, slide 2 ... sound like
//
//     run axe                     # cues that several clips share
//         7    heroStepNormal6
//         36   heroVEffort, axeOut 0.5
//
//     clip 12_23 1[13]_2?         # one or more arrangements; ? is any character, * any text
//         axe                     # a whole run, or another clip's own cues
//         11_21 80- +3            # ... from a frame on, or to one, and moved by some frames
//         104  slot2              # what the slide in the second slot sounds like
//         257  stop, setSlideOptionState * * 2, goOn 2
//
//     also *31* except 12_31      # what these clips do besides, before or after their own cues
//         1    playFXLoop fire    # just as the paragraph stands before or after theirs
//         child extra 1-90        # a picture that the game asks the clip for
//
//     clip intro
//         11_21 +43               # plays the arrangement out, with all that clip does
//         label rewind 44
//
//     clip Tut_forest_1           # any other clip, by the name of its class
//         frames 60
//
// A clip ends in the frame of its `stop`. Where several patterns fit an arrangement, the one that
// spells out more of its key holds. A word that is no command is an effect, and may have a volume.
#pragma once

#include "data/DataNode.h"
#include "stage/Timeline.h"

#include <string>
#include <vector>

struct Scene;

// A picture that the game asks a clip for by name, such as "extra" or "title".
struct ChildSpan {
    std::string name;
    int from = 1, to = 1;
};

struct ClipSheet {
    std::string key; // "intro", a combination key such as "12_23", or the name of a class
    int frames = 1;
    std::vector<Cue> cues;
    std::vector<Label> labels;
    std::vector<ChildSpan> children;

    // Whether the clip tells how an arrangement ends.
    bool isOutcome() const;

    // The name of its class, such as "Anm_forest_12_23".
    std::string className(const std::string& codename) const;
};

// Every clip of the level, in the order of their keys. Patterns are written out for the
// arrangements that a player can reach.
std::vector<ClipSheet> readCues(const DataNode& file, const Scene& scene);
