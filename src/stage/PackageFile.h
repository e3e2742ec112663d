// The files in which content packages come: one AMF3 value each, compressed.
#pragma once

#include "stage/ClassSpace.h"

// All that a package file says.
struct PackageContent {
    std::string root; // the class of the root clip; may be empty
    std::vector<std::pair<std::string, Definition>> definitions;
};

// Checks every length, reference and frame, and throws a DataError that begins with `name`, the
// file's name, when something is wrong.
PackageContent readPackage(const Bytes& file, const std::string& name);
Bytes writePackage(const PackageContent& content);

// What package files are called: "village.pack".
inline constexpr const char* packageExtension = ".pack";
