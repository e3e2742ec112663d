/*
 * Keeps a buffer alive through pointers into it: the pointer to the first byte shares ownership of
 * the whole vector, and so does a slice's.
 */
#include "data/Bytes.h"

#include <algorithm>

Bytes::Bytes(std::vector<std::uint8_t> content) {
    const auto owner = std::make_shared<const std::vector<std::uint8_t>>(std::move(content));
    first = {owner, owner->data()};
    count = owner->size();
}

Bytes::Bytes(std::shared_ptr<const std::uint8_t> buffer, std::size_t size)
    : first(std::move(buffer))
    , count(size) {}

Bytes Bytes::slice(std::size_t from, std::size_t length) const {
    from = std::min(from, count);
    // `from` is already held within count, so the subtraction can't wrap: of 10 bytes, slice(8, 5)
    // gives 2.
    return Bytes({first, data() + from}, std::min(length, count - from));
}
