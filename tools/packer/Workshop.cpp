#include "tools/packer/Workshop.h"

#include "tools/packer/art/Art.h"
#include "tools/packer/level/LevelText.h"
#include "tools/packer/sound/Songbook.h"
#include "tools/packer/theatre/Scenery.h"
#include "tools/packer/theatre/Theatre.h"

#include <algorithm>

namespace {

using Path = std::filesystem::path;
using Paths = std::vector<Path>;

// The texts under a name: one file of that name, or all in a folder; notes such as README.md aside.
Paths textsIn(const Path& place) {
    if (!std::filesystem::is_directory(place))
        return std::filesystem::exists(place) ? Paths{place} : Paths{};
    Paths files;
    for (const auto& entry : std::filesystem::directory_iterator(place))
        if (entry.is_regular_file() && !entry.path().has_extension()) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
}

// Other pictures can show what is seen in the levels.
Paths artOfLevels(const Path& levels) {
    Paths files;
    for (const auto& level : std::filesystem::directory_iterator(levels))
        std::ranges::copy(textsIn(level.path() / "art"), std::back_inserter(files));
    return files;
}

} // namespace

Workshop::Workshop(Path assets, Path pictureSet)
    : assets(std::move(assets))
    , pictureSet(std::move(pictureSet)) {}

PackageContent Workshop::packLevel(const Path& folder) const {
    const LevelText level(folder);
    Paths recipes = textsIn(assets / "art");
    std::ranges::copy(textsIn(folder / "art"), std::back_inserter(recipes));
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
        std::ranges::copy(textsIn(assets / "art"), std::back_inserter(recipes));
        std::ranges::copy(artOfLevels(assets.parent_path() / "levels"),
                          std::back_inserter(recipes));
    }
    Art art(pictureSet, recipes);

    PackageContent package;
    for (const Path& file : own)
        for (const std::string& symbol : art.symbols(file)) art.addWhole(package, symbol);
    if (art.has(nameOf(folder))) package.root = nameOf(folder);
    return package;
}

std::set<std::string> Workshop::soundsOf(const Path& folder) const {
    Songbook songbook;
    songbook.read(DataNode::readFile(assets / "sounds" / "cast"));
    std::set<std::string> names;
    for (const Path& file : textsIn(folder / "sounds"))
        if (file.filename() != "cast")
            for (const Score& score : songbook.read(DataNode::readFile(file)))
                names.insert(score.name);
    return names;
}
