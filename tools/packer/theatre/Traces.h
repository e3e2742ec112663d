// A trace stays until the clip ends, or fades when it is told to, so that a way which was too fast
// for the eye can still be read.
#pragma once

#include "tools/packer/theatre/Act.h"

// Its pictures lie evenly apart where the middle of its maker has been, right behind him.
void lay(Act& act, const Trace& trace);
