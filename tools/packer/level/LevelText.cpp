/*
 * Reads a level's folder, its `scene` first because readCues needs it; the two members must stay
 * declared in that order.
 */
#include "tools/packer/level/LevelText.h"

#include "tools/packer/level/CueFile.h"

LevelText::LevelText(const std::filesystem::path& folder)
    : scene(Scene::read(DataNode::readFile(folder / "scene"), nameOf(folder)))
    , clips(readCues(DataNode::readFile(folder / "cues"), scene)) {}

std::string nameOf(const std::filesystem::path& folder) {
    return folder.has_filename() ? folder.filename().string() : nameOf(folder.parent_path());
}
