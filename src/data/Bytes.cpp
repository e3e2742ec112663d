#include "data/Bytes.h"

#include <algorithm>

Bytes::Bytes(std::vector<std::uint8_t> content)
    : owner(std::make_shared<const std::vector<std::uint8_t>>(std::move(content)))
    , first(owner->data())
    , count(owner->size()) {}

Bytes Bytes::slice(std::size_t from, std::size_t length) const {
    Bytes part = *this;
    from = std::min(from, count);
    part.first += from;
    part.count = std::min(length, count - from);
    return part;
}
