// Whatever a package says about a clip or a sound, it can be loaded or is refused with a DataError,
// and what was loaded can be written and loaded again without a change.
#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"
#include "stage/PackageFile.h"

#include <algorithm>
#include <cstdlib>

static void load(Value::Entry definition) {
    const Value definitions = Value::list({Value::object({std::move(definition)})});
    const Bytes file = compress(writeAmf3(Value::object({{"definitions", definitions}})));
    PackageContent content;
    try {
        content = readPackage(file, "fuzz");
    } catch (const DataError&) {
        return;
    }
    const Bytes written = writePackage(content);
    if (!std::ranges::equal(written, writePackage(readPackage(written, "fuzz")))) std::abort();
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Value::Integers numbers;
    for (std::size_t i = 1; i < size; i += 2)
        numbers.push_back(std::int16_t(data[i - 1] | data[i] << 8));
    const Value words = Value::list(std::vector<Value>(numbers.size() / 4, "word"));
    load({"clip", Value::object({{"numbers", numbers}, {"words", words}})});
    load({"sound", Bytes({data, data + size})});
    return 0;
}
