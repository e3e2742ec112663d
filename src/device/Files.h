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

// Where the game's content lies: the folder "content" beside the program, or wherever the
// environment variable TOVARIN_CONTENT says.
std::filesystem::path installDirectory();

// Where the game keeps what it writes, made when it is missing. The environment variable
// TOVARIN_STORAGE puts it elsewhere. Empty when the system has no place for it, which the log says.
std::filesystem::path storageDirectory();
