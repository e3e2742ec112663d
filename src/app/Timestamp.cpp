/*
 * Writes and reads moments with one common format, to the second.
 */
#include "app/Timestamp.h"

#include <ctime>

namespace {

constexpr const char* form = "%Y-%m-%dT%H:%M:%S%z";

} // namespace

std::string writeTimestamp(std::chrono::system_clock::time_point moment) {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(moment);
    std::tm local{};
    localtime_r(&seconds, &local);
    char text[64];
    return {text, std::strftime(text, sizeof text, form, &local)};
}

std::optional<std::chrono::system_clock::time_point> readTimestamp(const std::string& text) {
    std::tm local{};
    const char* const end = strptime(text.c_str(), form, &local);
    if (!end || *end) return {};
    // The offset is read before timegm, which may change the fields of its argument. For
    // 18:30:00+0200 it is 7200: timegm takes 18:30 as UTC, and subtracting gives 16:30 UTC.
    const long fromUtc = local.tm_gmtoff;
    return std::chrono::system_clock::from_time_t(timegm(&local) - fromUtc);
}
