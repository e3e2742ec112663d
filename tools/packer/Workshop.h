// The Workshop makes the packages of the game out of folders of texts. Every folder may hold art,
// as one file or as a folder of files; a level's also holds its scene and its cues.
//
//     level/     reads what a level's texts say, and plays it through
//     art/       draws the pictures and moves the figures
//     theatre/   puts the level on the stage and directs its clips
//     sound/     plays the scores and records them
//
// Sounds take longer than all the rest. They are recorded on their own and come to the packages as
// they are.
#pragma once

#include "stage/Package.h"
#include "tools/packer/level/Report.h"

#include <filesystem>
#include <set>
#include <string>

class Workshop {
public:
    // `assets` is the folder of what all levels share, `pictureSet` the open picture set's JSON
    // file.
    Workshop(std::filesystem::path assets, std::filesystem::path pictureSet);

    PackageContent packLevel(const std::filesystem::path& folder) const;
    Report reportOn(const std::filesystem::path& folder) const;

    // Everything that the art of a folder defines. The root of the package is the symbol that is
    // called like the folder, if there is one.
    PackageContent packShared(const std::filesystem::path& folder) const;

    // What the sounds of a folder are called.
    std::set<std::string> soundsOf(const std::filesystem::path& folder) const;

private:
    const std::filesystem::path assets, pictureSet;
};
