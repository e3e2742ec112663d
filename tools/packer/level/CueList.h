// A CueList is one paragraph of a level's `cues` file, as it stands there: its lines may still
// refer to other lists, and its keys may be patterns.
#pragma once

#include "tools/packer/level/ClipSheet.h"
#include "tools/packer/level/Numbers.h"
#include "tools/packer/level/Scene.h"

#include <string>
#include <vector>

struct CueLine {
    const DataNode* source;

    int frame = 0;
    std::vector<Command> commands;

    // Where there is no frame, the line takes over a part of another list.
    std::string other;
    Stretch stretch;
    int shift = 0;
};

struct CueList {
    enum class Kind { Run, Clip, Also };

    CueList(const DataNode& paragraph, const Scene& scene);

    // Whether it speaks of the clip, and how much of the key it spells out; 0 when it doesn't.
    std::size_t closeness(const std::string& key) const;

    // Whether it is the run of that name that the clip has.
    bool isRun(const std::string& name, const std::string& key) const;

    const DataNode* source;
    Kind kind;
    std::vector<std::string> keys, exceptions;
    std::vector<CueLine> lines;
    int frames = 1;
    std::vector<Label> labels;
    std::vector<ChildSpan> children;

private:
    void read(const DataNode& line, const Scene& scene);

    int latest = 0; // the frame of the latest line with commands
};
