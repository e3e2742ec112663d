// Bytes is a run of bytes that nobody changes any more. Copies and slices share one buffer, so a
// picture or a sound inside a content package is never copied out of it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

class Bytes {
public:
    Bytes() = default;
    explicit Bytes(std::vector<std::uint8_t> content);
    Bytes(std::shared_ptr<const std::uint8_t> buffer, std::size_t size);

    const std::uint8_t* data() const { return first.get(); }
    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    const std::uint8_t* begin() const { return data(); }
    const std::uint8_t* end() const { return data() + count; }

    // The part that begins at `from`; both ends are held within the bytes.
    Bytes slice(std::size_t from, std::size_t length) const;

private:
    std::shared_ptr<const std::uint8_t> first; // keeps the whole buffer
    std::size_t count = 0;
};
