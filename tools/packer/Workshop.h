// The Workshop makes the packages of the game out of folders of texts.
//
// Every folder may hold art and sounds, each as one file or as a folder of files. A level's folder
// also holds its scene and its cues.
#pragma once

#include "stage/Package.h"
#include "tools/packer/CueSheet.h"
#include "tools/packer/Scene.h"

#include <filesystem>
#include <set>
#include <string>
#include <vector>

class Workshop {
public:
    // `assets` is the folder of what all levels share, `pictureSet` the open picture set's JSON
    // file, `soundFont` what the instruments are.
    Workshop(std::filesystem::path assets, std::filesystem::path pictureSet,
             std::filesystem::path soundFont);

    PackageContent packLevel(const std::filesystem::path& folder) const;

    // Everything that the art and the sounds of a folder define. The root of the package is the
    // symbol that is called like the folder, if there is one.
    PackageContent packShared(const std::filesystem::path& folder) const;

    // What the sounds of a folder are called.
    std::set<std::string> soundsOf(const std::filesystem::path& folder) const;

private:
    void addSounds(PackageContent& package, const std::filesystem::path& folder) const;

    const std::filesystem::path assets, pictureSet, soundFont;
};

// What a level's folder says of its clips.
struct LevelText {
    explicit LevelText(const std::filesystem::path& folder);

    Scene scene;
    std::vector<ClipSheet> clips;
};
