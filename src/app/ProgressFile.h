// The ProgressFile is where the progress record lies between two launches of the game.
#pragma once

#include "core/ProgressRecord.h"
#include "device/RecordFile.h"

class ProgressFile : private RecordFile {
public:
    explicit ProgressFile(const std::filesystem::path& folder)
        : RecordFile(folder, "tvn_st.dat") {}

    // Nothing when there is no record that can be read.
    std::optional<ProgressRecord> read();

    // What can't be written is said in the log.
    void write(const ProgressRecord& record) const;

    using RecordFile::changed;
    using RecordFile::keepBeside;
    using RecordFile::takesRecords;
};
