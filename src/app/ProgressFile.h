// The ProgressFile is where the progress record lies between two launches of the game.
#pragma once

#include "core/ProgressRecord.h"

#include <chrono>
#include <filesystem>
#include <optional>

class ProgressFile {
public:
    explicit ProgressFile(const std::filesystem::path& folder)
        : path(folder / "tvn_st.dat") {}

    // Nothing when there is no record. A file that can't be understood is put aside under another
    // name, where the next record doesn't overwrite it.
    std::optional<ProgressRecord> read() const;

    // What can't be written is said in the log.
    void write(const ProgressRecord& record) const;

    // When the record was written last; nothing when there is none.
    std::optional<std::chrono::system_clock::time_point> changed() const;

private:
    void putAside() const;

    const std::filesystem::path path;
};
