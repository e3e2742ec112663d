// A RecordFile keeps one object from one launch of the game to the next. What it fails to read is
// never overwritten, since the player may be able to get it back.
#pragma once

#include "data/Value.h"

#include <chrono>
#include <filesystem>
#include <optional>

class RecordFile {
public:
    // Without a folder there is no file.
    RecordFile(const std::filesystem::path& folder, std::string_view name);

    // Nothing when there is no record, and the log says why. A damaged file is put aside under
    // another name. One that can't be read just now stays as it is until the next launch.
    std::optional<Value> read();

    // False when there is no file, or it has to stay as it is. Then `write` does nothing.
    bool takesRecords() const { return !leftAlone; }

    // Throws a DataError when the record can't be written.
    void write(const Value& record) const;

    // Keeps a record from elsewhere, once, in a file of its own that only needs renaming. That file
    // is dated ahead, so that it then counts as newer than whatever was saved in the meantime. When
    // the record can't be kept, no other is taken until the next launch.
    void keepBeside(const Value& record, const std::string& origin);

    // When the record was written last; nothing when there is none.
    std::optional<std::chrono::system_clock::time_point> changed() const;

private:
    std::optional<Bytes> readBytes();
    void putAside();
    void leaveAlone(const std::string& why);

    const std::filesystem::path path;
    bool leftAlone = path.empty();
};
