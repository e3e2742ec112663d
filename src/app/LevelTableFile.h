// The file of the level table, which lists all levels in the order in which they are played.
#pragma once

#include "core/Level.h"

#include <filesystem>
#include <vector>

// Throws a DataError when there is no table that can be read.
std::vector<Level> readLevelTableFile(const std::filesystem::path& path);
