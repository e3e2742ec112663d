// A Package is one loaded content package. As long as it is there, the class space knows what it
// defines; its root is the clip that it shows, if it shows one.
#pragma once

#include "stage/ClassSpace.h"

#include <filesystem>
#include <map>
#include <string>

// All that a package file says.
struct PackageContent {
    std::string root; // the class of the root clip; may be empty
    std::vector<std::pair<std::string, Definition>> definitions;
};

// The file form: one AMF3 value, compressed. Reading checks every length, reference and frame, and
// throws a DataError that begins with `name`, the file's name, when something is wrong.
PackageContent readPackage(const Bytes& file, const std::string& name);
Bytes writePackage(const PackageContent& content);

// What package files are called: "village.pack".
inline constexpr const char* packageExtension = ".pack";

class Package {
public:
    Package(PackageContent content, ClassSpace& classes);
    ~Package();
    Package(const Package&) = delete;
    Package& operator=(const Package&) = delete;

    // The root clip, made at the first call; a null pointer when the package has none.
    std::shared_ptr<Clip> root();

private:
    ClassSpace& classes;
    std::string rootClass;
    std::shared_ptr<Clip> rootClip;
};
