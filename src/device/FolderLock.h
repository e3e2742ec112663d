// A FolderLock keeps other games out of a storage folder, where each would overwrite what the other
// has saved. The system holds the lock, not a file, so it goes with the game however that ends.
#pragma once

#include <filesystem>

class FolderLock {
public:
    explicit FolderLock(const std::filesystem::path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    // Whether another game was there first. A folder that can't be locked at all keeps nobody out.
    bool heldByAnother() const { return refused; }

private:
    const int directory;
    const bool refused;
};
