// The command that turns the game's texts into its packages, and tells what is in them.

#include "device/Files.h"
#include "tools/packer/LevelTable.h"
#include "tools/packer/Listing.h"
#include "tools/packer/Report.h"
#include "tools/packer/Workshop.h"

#include <CLI/CLI.hpp>
#include <iostream>

namespace {

using Path = std::filesystem::path;

void save(const Path& path, const Bytes& bytes) {
    if (path.has_parent_path()) std::filesystem::create_directories(path.parent_path());
    replaceFile(path, bytes);
}

void report(const Workshop& workshop, const Path& assets, const std::vector<Path>& levels) {
    const std::set<std::string> shared = workshop.soundsOf(assets);
    for (const Path& folder : levels) {
        const LevelText level(folder);
        std::set<std::string> sounds = workshop.soundsOf(folder);
        sounds.insert(shared.begin(), shared.end());
        std::cout << Report(level.scene, level.clips).print(sounds);
    }
}

} // namespace

int main(int count, char** words) try {
    Path assets = "assets";
    Path pictures = "node_modules/@iconify-json/fluent-emoji-flat/icons.json";
    Path soundFont = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
    Path source, target;
    std::vector<Path> folders;

    CLI::App app("Makes the game's packages out of its texts.");
    app.add_option("--assets", assets, "the folder that all levels share")->capture_default_str();
    app.add_option("--pictures", pictures, "the picture set")->capture_default_str();
    app.add_option("--sound-font", soundFont, "the instruments")->capture_default_str();
    app.require_subcommand(1);
    const auto command = [&](const char* name, const char* purpose, const char* from) {
        CLI::App* const made = app.add_subcommand(name, purpose);
        made->add_option(from, source)->required();
        made->add_option("OUT", target)->required();
        return made;
    };
    const auto* const level = command("level", "makes the package of a level", "FOLDER");
    const auto* const shared = command("shared", "makes a package of art and sounds", "FOLDER");
    const auto* const table = command("table", "makes the level table", "FILE");
    auto* const print = app.add_subcommand("print", "shows what the clips of a package do");
    print->add_option("PACKAGE", source)->required();
    auto* const reporting =
        app.add_subcommand("report", "tells what the clips of levels leave out");
    reporting->add_option("FOLDERS", folders)->required();
    CLI11_PARSE(app, count, words);

    const Workshop workshop(assets, pictures, soundFont);
    if (*level) save(target, writePackage(workshop.packLevel(source)));
    if (*shared) save(target, writePackage(workshop.packShared(source)));
    if (*table) save(target, writeLevelTable(readLevelTable(DataNode::readFile(source))));
    if (*print) std::cout << listClips(readPackage(readFile(source), source.string()));
    if (*reporting) report(workshop, assets, folders);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
