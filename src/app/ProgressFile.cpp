#include "app/ProgressFile.h"

#include "data/Amf3.h"
#include "data/DataError.h"
#include "device/Files.h"
#include "device/Log.h"

namespace fs = std::filesystem;

std::optional<ProgressRecord> ProgressFile::read() const {
    if (!changed()) return {};
    try {
        const Value object = readAmf3(readFile(path));
        if (!object.object()) throw DataError("There is no record in " + path.string());
        return ProgressRecord::fromObject(object);
    } catch (const DataError& error) {
        debugLog(error.what());
        putAside();
        return {};
    }
}

void ProgressFile::putAside() const {
    fs::path other;
    int number = 1;
    do other = path.string() + ".damaged" + std::to_string(number++);
    while (fs::exists(other));
    std::error_code problem;
    fs::rename(path, other, problem);
    debugLog(problem ? "Can't put it aside: " + problem.message()
                     : "It is kept as " + other.string());
}

void ProgressFile::write(const ProgressRecord& record) const {
    try {
        replaceFile(path, writeAmf3(record.toObject()));
    } catch (const DataError& error) {
        debugLog(error.what());
    }
}

std::optional<std::chrono::system_clock::time_point> ProgressFile::changed() const {
    std::error_code problem;
    const fs::file_time_type time = fs::last_write_time(path, problem);
    if (problem) return {};
    return std::chrono::time_point_cast<std::chrono::system_clock::duration>(
        fs::file_time_type::clock::to_sys(time));
}
