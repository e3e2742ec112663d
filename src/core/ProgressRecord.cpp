/*
 * Turns a progress record into a `Value` object and back under the same six names, bringing the
 * numbers that it reads into the range of their fields.
 */
#include "core/ProgressRecord.h"

#include <algorithm>
#include <limits>

namespace {

// What a field can't hold becomes the nearest number that it can.
template <class Whole>
Whole nearest(double number) {
    using Limits = std::numeric_limits<Whole>;
    // Asked as a negation so that NaN, for which the comparison is false, also becomes the lowest
    // number and doesn't reach the cast.
    if (!(number > Limits::min())) return Limits::min();
    // The cast cuts fractions off: 2.9 becomes 2.
    return static_cast<Whole>(std::min<double>(number, Limits::max()));
}

std::uint32_t unsignedOf(const Value& value) {
    return nearest<std::uint32_t>(value.number());
}

} // namespace

ProgressRecord ProgressRecord::fromObject(const Value& object) {
    ProgressRecord record;
    record.level = unsignedOf(object["level"]);
    // -1 stands for no intro watched, so -5 is raised to it as well.
    record.levelIntro = std::max(-1, nearest<std::int32_t>(object["levelIntro"].number(-1)));
    record.end = unsignedOf(object["end"]);
    record.extra = unsignedOf(object["extra"]);
    record.extraViewed = unsignedOf(object["extraViewed"]);
    record.ending = unsignedOf(object["ending"]);
    return record;
}

Value ProgressRecord::toObject() const {
    return Value::object({{"level", double(level)},
                          {"levelIntro", double(levelIntro)},
                          {"end", double(end)},
                          {"extra", double(extra)},
                          {"extraViewed", double(extraViewed)},
                          {"ending", double(ending)}});
}
