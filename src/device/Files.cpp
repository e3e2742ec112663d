#include "device/Files.h"

#include "data/DataError.h"
#include "device/Log.h"

#include <SDL.h>

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {

[[noreturn]] void fail(const std::string& what, const fs::path& path, int reason) {
    throw DataError(what + " " + path.string() + ": " + std::strerror(reason));
}

// Writes the bytes and waits until the disk has them.
bool writeThrough(const fs::path& path, const Bytes& bytes) {
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0666);
    if (file < 0) return false;
    std::size_t done = 0;
    while (done < bytes.size()) {
        const ssize_t written = write(file, bytes.data() + done, bytes.size() - done);
        if (written < 0 && errno != EINTR) break;
        if (written > 0) done += written;
    }
    const bool whole = done == bytes.size() && fsync(file) == 0;
    const int reason = errno;
    close(file);
    errno = reason;
    return whole;
}

// Makes a renaming last. Where a directory can't be flushed, the old file may come back after a
// power cut, but whole.
void flushDirectory(const fs::path& path) {
    const int directory = open(path.empty() ? "." : path.c_str(), O_RDONLY | O_CLOEXEC);
    if (directory < 0) return;
    fsync(directory);
    close(directory);
}

} // namespace

Bytes readFile(const fs::path& path) {
    std::error_code problem;
    const std::uintmax_t size = fs::file_size(path, problem);
    if (problem) fail("Can't read", path, problem.value());

    std::vector<std::uint8_t> content(size);
    std::ifstream file(path, std::ios::binary);
    if (!file.read(reinterpret_cast<char*>(content.data()), size)) fail("Can't read", path, errno);
    return Bytes(std::move(content));
}

void replaceFile(const fs::path& path, const Bytes& bytes) {
    const fs::path draft = path.string() + ".new";
    if (!writeThrough(draft, bytes) || rename(draft.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        unlink(draft.c_str());
        fail("Can't write", path, reason);
    }
    flushDirectory(path.parent_path());
}

fs::path installDirectory() {
    if (const char* chosen = std::getenv("TOVARIN_CONTENT")) return chosen;
    const std::unique_ptr<char, decltype(&SDL_free)> beside(SDL_GetBasePath(), SDL_free);
    return fs::path(beside ? beside.get() : "") / "content";
}

fs::path storageDirectory() {
    const auto none = [](const std::string& why) {
        debugLog("There is no place to keep files, so the game is played without saving: " + why);
        return fs::path();
    };
    if (const char* chosen = std::getenv("TOVARIN_STORAGE")) {
        std::error_code problem;
        fs::create_directories(chosen, problem);
        return problem ? none(chosen + (": " + problem.message())) : chosen;
    }
    const std::unique_ptr<char, decltype(&SDL_free)> own(SDL_GetPrefPath("", "tovarin"), SDL_free);
    return own ? own.get() : none(SDL_GetError());
}
