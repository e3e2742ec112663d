// What the game asks of the system that it runs on.
#pragma once

#include <string>
#include <vector>

// The player's languages as tags such as "en-US" or "zh-Hant-HK", the preferred one first.
std::vector<std::string> preferredLanguages();

// Shows a web page in the system's browser.
void openAddress(const std::string& address);
