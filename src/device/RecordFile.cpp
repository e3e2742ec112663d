#include "device/RecordFile.h"

#include "data/Amf3.h"
#include "data/DataError.h"
#include "device/Files.h"
#include "device/Log.h"

#include <algorithm>

namespace fs = std::filesystem;

namespace {

// What can't be looked at isn't missing, and neither is a link to a drive that is away.
bool isMissing(const fs::path& path) {
    std::error_code problem;
    return fs::symlink_status(path, problem).type() == fs::file_type::not_found;
}

} // namespace

RecordFile::RecordFile(const fs::path& folder, std::string_view name)
    : path(folder.empty() ? folder : folder / name) {}

std::optional<Value> RecordFile::read() {
    const std::optional<Bytes> bytes = readBytes();
    if (!bytes) return {};
    try {
        const Value record = readAmf3(*bytes);
        if (!record.object()) throw DataError("it holds no record");
        return record;
    } catch (const DataError& error) {
        debugLog(path.string() + " is damaged: " + error.what());
        putAside();
        return {};
    }
}

std::optional<Bytes> RecordFile::readBytes() {
    if (leftAlone) return {};
    try {
        if (!isMissing(path)) return readFile(path);
        debugLog("There is no " + path.string() + " yet");
    } catch (const DataError& error) {
        leaveAlone(error.what());
    }
    return {};
}

void RecordFile::putAside() {
    std::error_code problem;
    fs::path other;
    int number = 1;
    do other = path.string() + ".damaged" + std::to_string(number++);
    while (fs::exists(other, problem));
    fs::rename(path, other, problem);
    if (problem) return leaveAlone("Can't put it aside: " + problem.message());
    debugLog("It is kept as " + other.string());
}

void RecordFile::keepBeside(const Value& record, const std::string& origin) {
    if (leftAlone) return;
    try {
        const Bytes bytes = writeAmf3(record);
        fs::path other;
        int number = 1;
        do other = path.string() + "." + origin + std::to_string(number++);
        while (!isMissing(other) && !std::ranges::equal(readFile(other), bytes));
        replaceFile(other, bytes);
        fs::last_write_time(other, fs::file_time_type::clock::now() + std::chrono::years(10));
        debugLog("It is kept as " + other.string());
    } catch (const std::runtime_error& error) {
        leaveAlone(error.what());
    }
}

void RecordFile::leaveAlone(const std::string& why) {
    debugLog(why + ". Nothing is saved in it until the next launch");
    leftAlone = true;
}

void RecordFile::write(const Value& record) const {
    if (takesRecords()) replaceFile(path, writeAmf3(record));
}

std::optional<std::chrono::system_clock::time_point> RecordFile::changed() const {
    std::error_code problem;
    const fs::file_time_type time = fs::last_write_time(path, problem);
    if (problem) return {};
    return std::chrono::time_point_cast<std::chrono::system_clock::duration>(
        fs::file_time_type::clock::to_sys(time));
}
