#include "device/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

// A browser that the game opens must not inherit the lock.
FolderLock::FolderLock(const std::filesystem::path& folder)
    : directory(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
    , refused(directory >= 0 && flock(directory, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {}

FolderLock::~FolderLock() {
    if (directory >= 0) close(directory);
}
