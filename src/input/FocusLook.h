// How a button shows whether it has the remote's focus: it grows to a scale, and its `mc_selected`
// shines around it. A button that has no such child goes to its frame "selected", and back to its
// first.
#pragma once

#include "stage/Clip.h"

class Tweens;

void showFocus(const NodeRef& button, bool focused, double scale, double seconds, Tweens& tweens);
