// What the game asks of the system that it runs on.
#pragma once

#include <string>
#include <vector>

// The player's languages as tags such as "en-US" or "zh-Hant-HK", the preferred one first.
std::vector<std::string> preferredLanguages();

// Shows a web page in the system's browser.
void openAddress(const std::string& address);

// Tells the player something in a dialog of the system's own, which needs nothing of the game, and
// waits until he has read it. It stands in the debug log too.
void showMessage(const std::string& text);

// While the game is played, the screen doesn't go dark even when nobody touches it.
void keepAwake(bool awake);

// The dots per inch of the screen; 0 when it doesn't tell.
double screenDPI();
