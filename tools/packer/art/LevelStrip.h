// The LevelStrip is the part of the level map that holds a button for each level, side by side, and
// a line from one to the next. Behind the last level the line forks to the two endings.
//
// Its recipes are written from the list of the levels. What all buttons have in common is made in
// assets/menu/art.
#pragma once

#include "data/DataNode.h"

// A clip `levels` with all that it needs; `order` is levels/order.
DataNode writeLevelStrip(const DataNode& order);
