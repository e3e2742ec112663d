/*
 * Turns folders of texts into packages, reports and lists of sound names. For a level, a
 * Production reads the texts and ties scene, clips, art and gestures together; packLevel has the
 * scenery and then the clips added to one package, while reportOn only asks the theatre for
 * faults. Shared folders need nothing but Art, and sounds nothing but their scores. The Workshop
 * itself keeps just two paths, so each call reads its texts anew.
 */
#include "tools/packer/Workshop.h"

#include "tools/packer/art/Art.h"
#include "tools/packer/level/LevelText.h"
#include "tools/packer/sound/ScoreReader.h"
#include "tools/packer/theatre/Scenery.h"
#include "tools/packer/theatre/Theatre.h"

#include <algorithm>

namespace {

using Path = std::filesystem::path;
using Paths = std::vector<Path>;

// The texts under a name: one file of that name, or all in a folder; notes such as README.md aside.
Paths textsIn(const Path& place) {
    // A place that doesn't exist gives an empty list, so a folder may do without art or sounds.
    Paths files;
    if (!std::filesystem::exists(place)) return files;
    if (!std::filesystem::is_directory(place)) return {place};
    for (const auto& entry : std::filesystem::directory_iterator(place))
        if (entry.is_regular_file() && !entry.path().has_extension()) files.push_back(entry.path());
    // A directory is listed in no particular order; sorting makes the order of the recipes the
    // same on each run.
    std::ranges::sort(files);
    return files;
}

void append(Paths& files, const Paths& more) {
    files.insert(files.end(), more.begin(), more.end());
}

Paths recipesOf(const Path& level, const Path& assets) {
    Paths recipes = textsIn(assets / "art");
    append(recipes, textsIn(level / "art"));
    return recipes;
}

// A level with all that it takes to put it on the stage.
struct Production {
    Production(const Path& folder, const Path& assets, const Path& pictureSet)
        : level(folder)
        , art(pictureSet, recipesOf(folder, assets))
        , gestures(DataNode::readFile(assets / "gestures"))
        , theatre(level.scene, level.clips, gestures, art) {}

    // Members are made in the order in which they are declared. The theatre is built from the
    // three above it, so it has to stay last.
    const LevelText level;
    Art art;
    const DataNode gestures;
    const Theatre theatre;
};

} // namespace

Workshop::Workshop(Path assets, Path pictureSet)
    : assets(std::move(assets))
    , pictureSet(std::move(pictureSet)) {}

PackageContent Workshop::packLevel(const Path& folder) const {
    Production production(folder, assets, pictureSet);
    PackageContent package;
    Scenery(production.level.scene, production.art, package).build();
    for (const ClipSheet& clip : production.level.clips) production.theatre.addClip(package, clip);
    return package;
}

Report Workshop::reportOn(const Path& folder) const {
    const Production production(folder, assets, pictureSet);
    Report report(production.level.scene, production.level.clips);
    // Faults are grouped by their text: one that two clips share is entered once, with both keys.
    for (const ClipSheet& clip : production.level.clips)
        for (const std::string& fault : production.theatre.faultsOf(clip))
            report.faults[fault].insert(clip.key);
    return report;
}

PackageContent Workshop::packShared(const Path& folder) const {
    const Paths own = textsIn(folder / "art");
    Paths recipes = own;
    // For the assets folder itself, its art is in the list already and must not be added twice.
    if (!std::filesystem::equivalent(folder, assets)) {
        append(recipes, textsIn(assets / "art"));
        // The gallery shows again what was seen in the levels.
        for (const auto& level :
             std::filesystem::directory_iterator(assets.parent_path() / "levels"))
            append(recipes, textsIn(level.path() / "art"));
    }
    Art art(pictureSet, recipes);

    PackageContent package;
    // Only symbols from the folder's own files are asked for. The other recipes are there to be
    // referred to, and of them only what these symbols are made of gets into the package.
    for (const Path& file : own)
        for (const std::string& symbol : art.symbols(file)) art.addWhole(package, symbol);
    if (art.has(nameOf(folder))) package.root = nameOf(folder);
    return package;
}

std::set<std::string> Workshop::soundsOf(const Path& folder) const {
    ScoreReader reader;
    // The same reader takes the vocabulary before any score, and what this call returns isn't
    // counted among the folder's sounds.
    reader.read(DataNode::readFile(assets / "sounds" / "vocabulary"));
    std::set<std::string> names;
    for (const Path& file : textsIn(folder / "sounds"))
        for (const Score& score : reader.read(DataNode::readFile(file))) names.insert(score.name);
    return names;
}
