// The debug log: one plain sentence a line, on the standard error output.
#pragma once

#include <string_view>

void debugLog(std::string_view line);
