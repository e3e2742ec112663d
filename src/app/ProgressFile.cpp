/*
 * Turns the record into a Value for the RecordFile and back. A DataError while writing ends here,
 * so the game goes on with its record in memory.
 */
#include "app/ProgressFile.h"

#include "data/DataError.h"
#include "device/Log.h"

std::optional<ProgressRecord> ProgressFile::read() {
    const std::optional<Value> object = RecordFile::read();
    if (!object) return {};
    return ProgressRecord::fromObject(*object);
}

void ProgressFile::write(const ProgressRecord& record) const {
    try {
        RecordFile::write(record.toObject());
    } catch (const DataError& error) {
        debugLog(error.what());
    }
}
