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
    Paths files;
    if (!std::filesystem::exists(place)) return files;
    if (!std::filesystem::is_directory(place)) return {place};
    for (const auto& entry : std::filesystem::directory_iterator(place))
        if (entry.is_regular_file() && !entry.path().has_extension()) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

void append(Paths& files, const Paths& more) {
    files.insert(files.end(), more.begin(), more.end());
}

} // namespace

Workshop::Workshop(Path assets, Path pictureSet)
    : assets(std::move(assets))
    , pictureSet(std::move(pictureSet)) {}

PackageContent Workshop::packLevel(const Path& folder) const {
    const LevelText level(folder);
    Paths recipes = textsIn(assets / "art");
    append(recipes, textsIn(folder / "art"));
    Art art(pictureSet, recipes);
    const DataNode gestures = DataNode::readFile(assets / "gestures");
    const Theatre theatre(level.scene, level.clips, gestures, art);

    PackageContent package;
    Scenery(level.scene, art, package).build();
    for (const ClipSheet& clip : level.clips) theatre.addClip(package, clip);
    return package;
}

PackageContent Workshop::packShared(const Path& folder) const {
    const Paths own = textsIn(folder / "art");
    Paths recipes = own;
    if (!std::filesystem::equivalent(folder, assets)) {
        append(recipes, textsIn(assets / "art"));
        // The gallery shows again what was seen in the levels.
        for (const auto& level :
             std::filesystem::directory_iterator(assets.parent_path() / "levels"))
            append(recipes, textsIn(level.path() / "art"));
    }
    Art art(pictureSet, recipes);

    PackageContent package;
    for (const Path& file : own)
        for (const std::string& symbol : art.symbols(file)) art.addWhole(package, symbol);
    if (art.has(nameOf(folder))) package.root = nameOf(folder);
    return package;
}

std::set<std::string> Workshop::soundsOf(const Path& folder) const {
    ScoreReader reader;
    reader.read(DataNode::readFile(assets / "sounds" / "vocabulary"));
    std::set<std::string> names;
    for (const Path& file : textsIn(folder / "sounds"))
        for (const Score& score : reader.read(DataNode::readFile(file))) names.insert(score.name);
    return names;
}
