// Progress is how far the player has come. Everything that changes the progress record goes through
// here, and is in the file before the game goes on.
#pragma once

#include "app/ProgressFile.h"
#include "screen/GameShell.h"

class EndingStateManager;

class Progress {
public:
    Progress(const std::filesystem::path& folder, EndingStateManager& endings);

    const ProgressRecord& record() const { return stateObject; }

    // Reads the record of the last launch. `numLevels` is how many regular levels there are.
    void loadState(std::uint32_t numLevels);

    void saveState(const ProgressChange& change);

    // False when the game is played without saving: there is no storage, or its record can't be
    // read.
    bool isKept() const { return file.takesRecords(); }

    // Takes over the copy of another device when it is newer than the record here; whether it was.
    // The file keeps the old record until the next save. That save also overwrites a copy that is
    // refused, so one with more levels or extras than the record is kept beside the file.
    bool adopt(const Value& copy);

private:
    bool isNewer(const Value& timestamp) const; // than the file

    ProgressFile file;
    EndingStateManager& endings;
    ProgressRecord stateObject;
    std::uint32_t lastLevel = 0; // the regular one in which the player chooses an ending
};
