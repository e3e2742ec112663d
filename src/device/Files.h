// The files of the game: those it was installed with, which it only reads, and those it keeps for
// itself in the private directory that the system gives an application.
#pragma once

#include "data/Bytes.h"

#include <filesystem>

// Throws a DataError that names the file when it can't be read.
Bytes readFile(const std::filesystem::path& path);

// Puts the bytes in place of the old file in one step: whatever happens meanwhile, the old file or
// the new one is there afterwards, whole. Throws a DataError when they can't be written.
void replaceFile(const std::filesystem::path& path, const Bytes& bytes);

std::filesystem::path storageDirectory();
