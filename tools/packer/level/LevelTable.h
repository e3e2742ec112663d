// The level table tells the game which levels there are and in which order they are played. Its
// source is levels/order.
#pragma once

#include "core/Level.h"
#include "data/DataNode.h"

#include <vector>

std::vector<Level> readLevelTable(const DataNode& file);

// The file that the game reads.
Bytes writeLevelTable(const std::vector<Level>& levels);
