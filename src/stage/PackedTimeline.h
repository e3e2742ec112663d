// The form that a timeline has in a package file: one run of numbers and one of words. A level has
// some thousand parts and cues; with a value for each of them, it would take longer to load than
// with all its pictures.
#pragma once

#include "stage/Timeline.h"

Value packTimeline(const Timeline& timeline);

// Throws a DataError when the numbers make no sense.
Timeline unpackTimeline(const Value& packed);
