// The command that turns the game's texts into its packages, and tells what is in them.

#include "device/Files.h"
#include "tools/packer/Workshop.h"
#include "tools/packer/level/LevelTable.h"
#include "tools/packer/level/Listing.h"
#include "tools/packer/level/Report.h"

#include <CLI/CLI.hpp>
#include <iostream>

namespace {

using Path = std::filesystem::path;

// Both the print command and the merging of parts read their packages through here.
PackageContent open(const Path& path) {
    return readPackage(readFile(path), path.string());
}

void save(const Path& path, const Bytes& bytes) {
    // A bare file name has an empty parent path. Made absolute first, it has the working directory
    // as its parent, so there is a folder to create.
    std::filesystem::create_directories(std::filesystem::absolute(path).parent_path());
    replaceFile(path, bytes);
}

// The definitions of the parts go behind the package's own, in the order of the command line;
// nothing else of a part is taken over. The package comes by value because it grows here.
void save(const Path& path, PackageContent package, const std::vector<Path>& parts) {
    for (const Path& part : parts)
        std::ranges::move(open(part).definitions, std::back_inserter(package.definitions));
    save(path, writePackage(package));
}

// Whether all that matters can be seen in every clip.
bool report(const Workshop& workshop, const Path& assets, const std::vector<Path>& levels) {
    const std::set<std::string> shared = workshop.soundsOf(assets);
    bool faultless = true;
    for (const Path& folder : levels) {
        // Begins anew for each level, so that no level is credited with the sounds of the one
        // before it.
        std::set<std::string> sounds = workshop.soundsOf(folder);
        sounds.insert(shared.begin(), shared.end());
        const Report report = workshop.reportOn(folder);
        std::cout << report.print(sounds);
        // One fault settles the answer, but the loop goes on, so later levels are still reported.
        faultless = faultless && report.faults.empty();
    }
    return faultless;
}

} // namespace

// The try block spans the whole function: an exception from any command ends as a message on the
// error stream and exit code 1.
int main(int count, char** words) try {
    Path assets = "assets";
    Path pictures = "node_modules/@iconify-json/fluent-emoji-flat/icons.json";
    Path source, target;
    std::vector<Path> parts, folders;

    CLI::App app("Makes the game's packages out of its texts.");
    app.add_option("--assets", assets, "the folder that all levels share")->capture_default_str();
    app.add_option("--pictures", pictures, "the picture set")->capture_default_str();
    // Exactly one, so the commands can share the same variables, and one at most of the conditions
    // below holds.
    app.require_subcommand(1);
    const auto command = [&](const char* name, const char* purpose) {
        CLI::App* const made = app.add_subcommand(name, purpose);
        made->add_option("SOURCE", source)->required();
        made->add_option("OUT", target)->required();
        made->add_option("PARTS", parts, "packages whose content goes into this one");
        return made;
    };
    const auto* const level = command("level", "makes the package of a level's folder");
    const auto* const shared = command("shared", "makes the package of a folder of art");
    const auto* const table = command("table", "makes the level table");
    auto* const print = app.add_subcommand("print", "shows what the clips of a package do");
    print->add_option("PACKAGE", source)->required();
    auto* const reporting =
        app.add_subcommand("report", "tells what the clips of levels leave out");
    reporting->add_option("FOLDERS", folders)->required();
    // The macro returns from main when the words are wrong or ask for help, so nothing is read or
    // written then.
    CLI11_PARSE(app, count, words);

    // Made after the parsing, because the options may have changed both paths.
    const Workshop workshop(assets, pictures);
    // A subcommand counts as true when it was named on the command line.
    if (*level) save(target, workshop.packLevel(source), parts);
    if (*shared) save(target, workshop.packShared(source), parts);
    if (*table) save(target, writeLevelTable(readLevelTable(DataNode::readFile(source))));
    if (*print) std::cout << listClips(open(source));
    if (*reporting) return report(workshop, assets, folders) ? 0 : 1;
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
