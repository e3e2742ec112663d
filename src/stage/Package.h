// A Package is one loaded content package. As long as it is there, the class space knows what it
// defines; its root is the clip that it shows, if it shows one.
#pragma once

#include "stage/PackageFile.h"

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
