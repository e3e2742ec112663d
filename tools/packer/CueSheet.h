// A CueSheet is what a level's `cues` file says: the length of every clip and what it does in which
// frame.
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
    std::string key; // "intro", or a combination key such as "12_23"
    int frames = 1;
    std::vector<Cue> cues;
    std::vector<Label> labels;
    std::vector<ChildSpan> children;
};

// Every clip of the level: patterns are written out for the arrangements that the scene allows.
std::vector<ClipSheet> readCues(const DataNode& file, const Scene& scene);
