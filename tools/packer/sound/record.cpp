// The command that plays a score and puts the recordings into a package of their own.

#include "device/Files.h"
#include "device/Sound.h"
#include "stage/Package.h"
#include "tools/packer/sound/Orchestra.h"

#include <CLI/CLI.hpp>
#include <iostream>

// An exception from anywhere below ends as one line on standard error and exit code 1. The target
// is replaced only after the whole score has been played and packed, so a score that fails leaves
// an older package as it was.
int main(int count, char** words) try {
    std::filesystem::path vocabulary = "assets/sounds/vocabulary";
    std::filesystem::path soundFont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
    std::filesystem::path score, target;
    CLI::App app("Records the sounds of a score.");
    app.add_option("--vocabulary", vocabulary, "what all scores may play")->capture_default_str();
    app.add_option("--sound-font", soundFont, "the instruments")->capture_default_str();
    app.add_option("SCORE", score)->required();
    app.add_option("OUT", target)->required();
    CLI11_PARSE(app, count, words);

    PackageContent package;
    Orchestra orchestra(soundFont, DataNode::readFile(vocabulary));
    for (auto& [name, recording] : orchestra.play(DataNode::readFile(score)))
        package.definitions.emplace_back(name, std::make_shared<const Sound>(recording));
    // A bare file name has an empty parent path; absolute() puts the current folder before it, so
    // there is a folder to create.
    std::filesystem::create_directories(std::filesystem::absolute(target).parent_path());
    replaceFile(target, writePackage(package));
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
