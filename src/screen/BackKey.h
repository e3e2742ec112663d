// The back key of a phone, for a screen or a layer that needs it just now.
#pragma once

#include "stage/Stage.h"

// Keeps the key from everybody else, as long as the listener is kept.
[[nodiscard]] Listener listenToBackKey(Stage& stage, std::function<void()> press);
