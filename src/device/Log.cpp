#include "device/Log.h"

#include <iostream>

void debugLog(std::string_view line) {
    std::cerr << line << std::endl;
}
