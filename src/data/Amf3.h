// Reading and writing values in AMF3, the form of every file that the game loads or saves.
#pragma once

#include "data/Value.h"

// Reads the one value that the bytes hold. Byte arrays in it share the given buffer. Throws a
// DataError when the bytes end early, when a length, a reference or a marker makes no sense, when
// values are nested too deep, or when an object refers to itself.
Value readAmf3(const Bytes& bytes);

Bytes writeAmf3(const Value& value);
