// A moment as text, with the local time and its distance from UTC: "2026-05-01T18:30:00+0200".
#pragma once

#include <chrono>
#include <optional>
#include <string>

std::string writeTimestamp(std::chrono::system_clock::time_point moment);

// Nothing when the text says no moment.
std::optional<std::chrono::system_clock::time_point> readTimestamp(const std::string& text);
