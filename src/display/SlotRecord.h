// A SlotRecord tells where the slot is that a movable slide stands in. All sprites of a level share
// one list of them and exchange the places when two slides swap.
#pragma once

#include "core/Slide.h"

#include <memory>
#include <vector>

struct SlotRecord {
    std::shared_ptr<Slide> slide;
    int x = 0;
};

using SlotRecords = std::shared_ptr<std::vector<SlotRecord>>;
