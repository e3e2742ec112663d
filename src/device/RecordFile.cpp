#include "device/RecordFile.h"

#include "data/Amf3.h"
#include "data/DataError.h"
#include "device/Files.h"
#include "device/Log.h"

#include <algorithm>
#include <functional>

namespace fs = std::filesystem;

namespace {

// What can't be looked at isn't missing, and neither is a link to a drive that is away.
bool isMissing(const fs::path& path) {
    std::error_code problem;
    return fs::symlink_status(path, problem).type() == fs::file_type::not_found;
}

// The first of "NAME.kind1", "NAME.kind2" and so on that serves.
fs::path firstBeside(const fs::path& path, const std::string& kind,
                     const std::function<bool(const fs::path&)>& serves) {
    for (int number = 1;; ++number)
        if (const fs::path other = path.string() + "." + kind + std::to_string(number);
            serves(other))
            return other;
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
    const fs::path other = firstBeside(
        path, "damaged", [&](const fs::path& each) { return !fs::exists(each, problem); });
    fs::rename(path, other, problem);
    if (problem) return leaveAlone("Can't put it aside: " + problem.message());
    debugLog("It is kept as " + other.string());
}

void RecordFile::keepBeside(const Value& record, const std::string& origin) {
    if (leftAlone) return;
    try {
        const Bytes bytes = writeAmf3(record);
        const fs::path other = firstBeside(path, origin, [&](const fs::path& each) {
            return isMissing(each) || std::ranges::equal(readFile(each), bytes);
        });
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
