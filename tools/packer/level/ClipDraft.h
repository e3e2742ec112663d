// A ClipDraft is a clip while its commands are gathered from the lists that speak of it.
#pragma once

#include "tools/packer/level/CueList.h"

#include <optional>

class ClipDraft {
public:
    // A command with the line that it comes from.
    struct Entry {
        int frame;
        Command command;
        const DataNode* source;
        bool added = false; // by an "also"
    };
    using Entries = std::vector<Entry>;

    // `own` is the clip's own list; what an "also" says is only added to it.
    ClipDraft(std::string key, const CueList& own);

    // Takes up what a list says, its commands as this clip has them.
    void add(const CueList& list, Entries commands);

    ClipSheet finish();

private:
    void stop();
    void markRewindPoint();
    void checkSpans();

    ClipSheet clip;
    Entries entries;
    std::optional<int> playsOutFrom; // the frame of an intro
    const DataNode& source;
};
