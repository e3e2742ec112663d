// The encoding of a recording, as the game's packages hold it.
#pragma once

#include "data/Bytes.h"
#include "tools/packer/sound/Recording.h"

// As Ogg Vorbis. The same recording always gives the same bytes.
Bytes encode(const Recording& recording);
