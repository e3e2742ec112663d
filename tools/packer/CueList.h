// A CueList is one paragraph of a level's `cues` file, as it stands there: its lines may still
// refer to other lists, and its keys may be patterns.
#pragma once

#include "tools/packer/CueSheet.h"

#include <string>
#include <string_view>
#include <vector>

constexpr int mostFrames = 1'000'000; // more than nine hours

// A stretch of frames, such as "7-90", or "7-" for all from frame 7 on.
struct Stretch {
    int from = 1, to = mostFrames;

    bool holds(int frame) const { return frame >= from && frame <= to; }
};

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

    // Whether it speaks for the clip, and how much of the key it spells out; 0 when it doesn't.
    std::size_t fit(const std::string& key) const;

    // Whether it is the run of that name that the clip has.
    bool isRun(const std::string& name, const std::string& key) const;

    const DataNode* source;
    Kind kind;
    std::vector<std::string> keys, exceptions;
    std::vector<CueLine> lines;
    int frames = 1;
    std::vector<Label> labels;
    std::vector<ChildSpan> children;
};

// Whether a word names arrangements: "12_23", or a pattern such as "12_*".
bool isKey(std::string_view word);
bool isPattern(std::string_view word);
bool fits(const std::string& word, const std::string& key);
