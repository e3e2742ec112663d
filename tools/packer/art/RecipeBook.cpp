/*
 * Files recipes and colours under names that begin with their level, and finds them again by
 * symbol or word. Every text that is read is kept, since recipes hold pointers to its lines. The
 * kinds each, letters and levels make further texts, which go through read() again under the path
 * of the same file. Symbols must be unique, whereas a colour that is given again replaces the
 * earlier one.
 */
#include "tools/packer/art/RecipeBook.h"

#include "tools/packer/Stage.h"
#include "tools/packer/art/LevelStrip.h"

#include <cmath>

namespace {

// What stands in front of a name: "forest/" for all art below levels/forest, nothing elsewhere.
std::string levelOf(const std::filesystem::path& file) {
    // Climbs until the folder above is levels: levels/forest/art/trees.txt gives "forest/".
    for (auto folder = file.parent_path(); folder.has_relative_path();
         folder = folder.parent_path())
        if (folder.parent_path().filename() == "levels") return folder.filename().string() + "/";
    return "";
}

// A slash in front of a name keeps the level's out of it.
std::string symbolOf(const std::string& level, const std::string& name) {
    return name.starts_with('/') ? name.substr(1) : level + name;
}

bool isShared(const std::filesystem::path& file) {
    const std::filesystem::path folder = file.parent_path();
    return folder.filename() == "art" && folder.parent_path().filename() == "assets";
}

bool isSymbol(const DataNode& line) {
    return line.word(0) == "picture" || line.word(0) == "clip" || line.word(0) == "figure";
}

} // namespace

RecipeBook::RecipeBook(const std::vector<Path>& files) {
    for (const Path& file : files) read(file, DataNode::readFile(file));
}

void RecipeBook::read(const Path& file, DataNode text) {
    texts.emplace_back(file, std::move(text));
    // add() may append more texts during this loop. In a deque that moves none of those already
    // there, so the lines and the pointers to them stay valid; in a vector they would not.
    for (const DataNode& line : texts.back().second.children()) add(file, line);
}

void RecipeBook::add(const Path& file, const DataNode& line) {
    const Recipe recipe{&line, levelOf(file), isShared(file)};
    const std::string& name = line.word(1, "a name");
    if (recipe.makes("colour")) {
        palette[recipe.level + name] = line.word(2, "six hexadecimal digits");
    } else if (recipe.makes("picture") || recipe.makes("clip") || recipe.makes("panel") ||
               recipe.makes("figure")) {
        if (!recipes.emplace(symbolOf(recipe.level, name), recipe).second)
            line.fail("a name that no other recipe has");
    } else if (recipe.makes("each")) {
        // Each number gives a filled copy, whose children are read as if they stood in the file.
        for (int number = 1; number <= line.number(1, "how many"); ++number)
            read(file, line.filled('N', std::to_string(number)));
    } else if (recipe.makes("letters")) {
        for (const char letter : name) read(file, line.filled('N', {letter}));
    } else if (recipe.makes("levels")) {
        read(file, writeLevelStrip(DataNode::readFile(file.parent_path() / name)));
    } else {
        line.fail("colour, picture, clip, panel, figure, each, letters or levels");
    }
}

RecipeBook::Order RecipeBook::find(std::string_view symbol) const {
    const auto found = recipes.find(symbol);
    // A panel's bare name finds nothing here, as it needs a width.
    if (found != recipes.end() && !found->second.makes("panel")) return {&found->second};

    const std::size_t slash = symbol.rfind('/');
    if (slash == symbol.npos) return {};
    const auto panel = recipes.find(symbol.substr(0, slash));
    const std::string width(symbol.substr(slash + 1));
    if (panel == recipes.end() || !panel->second.makes("panel") || width.empty() ||
        width.find_first_not_of("0123456789") != width.npos)
        return {};
    const double number = std::stod(width);
    if (number == 0) return {};
    // Below 10 the number says how many panels fill the stage: were it 1000 wide, fence/3 would be
    // 334, rounded up so that three leave no gap. From 10 on it is the width itself.
    return {&panel->second, number < 10 ? std::ceil(stageWidth / number) : number};
}

const std::string& RecipeBook::colour(const std::string& word, const Recipe& user) const {
    for (const std::string& name : {user.level + word, word})
        if (const auto found = palette.find(name); found != palette.end()) return found->second;
    // This refers to the caller's own word, which must outlive the result.
    return word;
}

std::vector<std::string> RecipeBook::symbolsOf(const Path& file) const {
    std::vector<std::string> names;
    // What each, letters and levels made comes after the file's own lines, as those texts were
    // added later.
    for (const auto& [path, text] : texts)
        if (path == file)
            for (const DataNode& line : text.children())
                if (isSymbol(line)) names.push_back(symbolOf(levelOf(path), line.word(1)));
    return names;
}

std::vector<std::string> RecipeBook::sharedSymbols() const {
    std::vector<std::string> names;
    for (const auto& [name, recipe] : recipes)
        if (recipe.shared && !recipe.makes("panel")) names.push_back(name);
    return names;
}
