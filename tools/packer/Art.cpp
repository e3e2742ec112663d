#include "tools/packer/Art.h"

#include "data/DataError.h"
#include "tools/packer/art/ClipRecipe.h"
#include "tools/packer/art/Print.h"
#include "tools/packer/art/Puppet.h"
#include "tools/packer/art/Sketch.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>

namespace {

constexpr double stageWidth = 2272;

struct Recipe {
    const DataNode* text = nullptr;
    std::string level; // whose recipe it is, with a slash; empty for shared ones
    bool shared = false;

    const std::string& kind() const { return text->word(0); }
};

// A symbol as it comes out of the studio.
struct Work {
    Definition definition;
    Rect ink; // of a picture
    std::vector<Move> moves;
    std::map<std::string, Point, std::less<>> marks;
};

// What stands in front of a name: "forest/" for all art below levels/forest, nothing elsewhere.
std::string levelOf(const std::filesystem::path& file) {
    for (auto folder = file.parent_path(); folder.has_relative_path();
         folder = folder.parent_path())
        if (folder.parent_path().filename() == "levels") return folder.filename().string() + "/";
    return "";
}

bool isShared(const std::filesystem::path& file) {
    const std::filesystem::path folder = file.parent_path();
    return folder.filename() == "art" && folder.parent_path().filename() == "assets";
}

} // namespace

struct Art::Studio {
    PictureSet pictureSet;
    std::vector<std::pair<std::filesystem::path, DataNode>> files;
    std::map<std::string, std::string, std::less<>> colours;
    std::map<std::string, Recipe, std::less<>> recipes;
    std::map<std::string, Sketch, std::less<>> sketches;
    std::map<std::string, Work, std::less<>> works;
    std::map<std::string, Puppet, std::less<>> puppets;
    std::set<std::string, std::less<>> begun;  // to notice what is made of itself
    std::set<std::string, std::less<>> common; // the shared symbols with all their parts

    Studio(const std::filesystem::path& pictureSet, const std::vector<std::filesystem::path>& paths)
        : pictureSet(pictureSet) {
        for (const auto& path : paths) files.emplace_back(path, DataNode::readFile(path));
        for (const auto& [path, text] : files)
            for (const DataNode& line : text.children()) enter(path, line);
    }

    void enter(const std::filesystem::path& path, const DataNode& line) {
        const std::string& kind = line.word(0);
        const std::string& name = line.word(1, "a name");
        if (kind == "colour") {
            colours[name] = line.word(2, "six hexadecimal digits");
        } else if (kind == "picture" || kind == "clip" || kind == "panel" || kind == "figure") {
            const std::string level = levelOf(path);
            if (!recipes.emplace(level + name, Recipe{&line, level, isShared(path)}).second)
                line.fail("a name that no other recipe has");
        } else {
            line.fail("colour, picture, clip, panel or figure");
        }
    }

    // The recipe of a symbol and, for a panel, the width in its name.
    std::pair<const Recipe*, double> recipeOf(std::string_view symbol) const {
        if (const auto found = recipes.find(symbol);
            found != recipes.end() && found->second.kind() != "panel")
            return {&found->second, 0};
        const std::size_t slash = symbol.rfind('/');
        if (slash == symbol.npos) return {};
        const auto panel = recipes.find(symbol.substr(0, slash));
        if (panel == recipes.end() || panel->second.kind() != "panel") return {};
        const std::string width(symbol.substr(slash + 1));
        if (width.empty() || width.find_first_not_of("0123456789") != width.npos) return {};
        const double number = std::stod(width);
        return {&panel->second, number < 10 ? std::ceil(stageWidth / number) : number};
    }

    bool has(std::string_view symbol) const {
        return symbol.starts_with("emoji/") ? pictureSet.has(symbol.substr(6))
                                            : recipeOf(symbol).first != nullptr;
    }

    // A level's own symbols come before the shared ones, but a recipe can use the shared symbol
    // that has its name.
    std::string find(const std::string& name, const Recipe& from, const DataNode& line) const {
        const bool shadowed = !from.level.empty() && name == from.text->word(1);
        if (has(from.level + name) && !shadowed) return from.level + name;
        if (!has(name)) line.fail("a symbol that there is instead of " + name);
        return name;
    }

    // Fails when the making of a symbol has led back to the symbol.
    template <class Make>
    auto making(const std::string& symbol, Make make) {
        if (!begun.insert(symbol).second)
            throw DataError("the recipe of " + symbol + " is made of itself");
        auto made = make();
        begun.erase(symbol);
        return made;
    }

    const Sketch& sketch(const std::string& symbol, const DataNode* line = nullptr) {
        if (const auto found = sketches.find(symbol); found != sketches.end()) return found->second;
        Sketch made = making(symbol, [&] {
            if (symbol.starts_with("emoji/")) return Sketch(symbol.substr(6), pictureSet);
            const Recipe& recipe = *recipeOf(symbol).first;
            if (recipe.kind() != "picture") (line ? line : recipe.text)->fail("a picture");
            return Sketch(*recipe.text, 2,
                          {pictureSet, colours, [&](const std::string& name, const DataNode& line) {
                               return std::cref(sketch(find(name, recipe, line), &line));
                           }});
        });
        return sketches.emplace(symbol, std::move(made)).first->second;
    }

    const Work& work(std::string_view symbol) {
        if (const auto found = works.find(symbol); found != works.end()) return found->second;
        if (!has(symbol)) throw DataError("there is no picture " + std::string(symbol));
        const std::string name(symbol);
        const auto [recipe, panel] = recipeOf(symbol);
        Work made =
            isPicture(symbol) ? picture(name) : making(name, [&, recipe = recipe, panel = panel] {
                return recipe->kind() == "figure" ? figure(name) : clip(*recipe, panel);
            });
        return works.emplace(name, std::move(made)).first->second;
    }

    Work picture(const std::string& symbol) {
        const Sketch& drawn = sketch(symbol);
        return {print(drawn.svg(), drawn.tile),
                drawn.tile.empty() ? inkOf(drawn.svg()) : drawn.tile,
                {},
                drawn.marks};
    }

    ClipRecipe::Sources sourcesOf(const Recipe& recipe, double panel = 0) {
        return {[&, panel](const std::string& name, const DataNode& line) {
                    // A panel within a panel is as wide.
                    const std::string fitting = name + "/" + std::to_string(std::lround(panel));
                    const std::string found = find(has(fitting) ? fitting : name, recipe, line);
                    if (!isPicture(found))
                        work(found); // which notices a clip that is made of itself
                    return found;
                },
                [&](const std::string& symbol, const std::string& label, const DataNode& line) {
                    return frame(symbol, label, line);
                },
                [&](const std::string& symbol) { return bounds(symbol, 1).width; }};
    }

    Work clip(const Recipe& recipe, double panel) {
        ClipRecipe read(*recipe.text, panel, sourcesOf(recipe, panel));
        return {std::make_shared<Timeline>(std::move(read.timeline)),
                {},
                std::move(read.moves),
                std::move(read.marks)};
    }

    Work figure(const std::string& symbol) {
        const Puppet& puppet = this->puppet(symbol);
        return {std::make_shared<Timeline>(puppet.timeline()), {}, puppet.moves(), {}};
    }

    const Puppet& puppet(const std::string& symbol) {
        if (const auto found = puppets.find(symbol); found != puppets.end()) return found->second;
        const Recipe& recipe = *recipeOf(symbol).first;
        const DataNode& line = *recipe.text;
        const Puppet* like = nullptr;
        if (line.has(2) && line.word(2) == "like") {
            const std::string model = find(line.word(3, "another figure"), recipe, line);
            if (!isFigure(model) || model == symbol) line.fail("another figure");
            like = &puppet(model);
        }
        return puppets.emplace(symbol, Puppet(line, like, sourcesOf(recipe))).first->second;
    }

    bool isPicture(std::string_view symbol) const {
        const Recipe* recipe = recipeOf(symbol).first;
        return !recipe || recipe->kind() == "picture";
    }

    bool isFigure(std::string_view symbol) const {
        const Recipe* recipe = recipeOf(symbol).first;
        return recipe && recipe->kind() == "figure";
    }

    int frame(const std::string& symbol, const std::string& label, const DataNode& line) {
        if (const Timeline* timeline = this->timeline(symbol))
            for (const Label& there : timeline->labels)
                if (there.name == label) return there.frame;
        line.fail("a label that " + symbol + " has instead of " + label);
    }

    // None for a picture, which this does not draw yet.
    const Timeline* timeline(std::string_view symbol) {
        if (isPicture(symbol)) return nullptr;
        return std::get<std::shared_ptr<const Timeline>>(work(symbol).definition).get();
    }

    Rect bounds(std::string_view symbol, int frame) {
        const Timeline* timeline = this->timeline(symbol);
        if (!timeline) return work(symbol).ink;
        Rect all;
        for (const Part& part : timeline->parts) {
            if (frame < part.from || frame > part.to) continue;
            const Pose pose = Timeline::poseAt(part, frame);
            all = all.unite(Matrix::placing(pose.x, pose.y, pose.scaleX, pose.scaleY, pose.rotation)
                                .around(bounds(part.symbol, std::max(1, pose.shows))));
        }
        return all;
    }

    using Names = std::set<std::string, std::less<>>;

    // The symbol and all that it is made of, less what is there already.
    void gather(const std::string& symbol, const Names& there, Names& needed) {
        if (there.contains(symbol) || !needed.insert(symbol).second) return;
        if (const Timeline* timeline = this->timeline(symbol))
            for (const Part& part : timeline->parts) gather(part.symbol, there, needed);
    }

    void add(PackageContent& package, std::string_view symbol, const Names& there) {
        Names needed;
        gather(std::string(symbol), there, needed);
        for (const auto& [name, definition] : package.definitions) needed.erase(name);
        for (const std::string& name : needed)
            package.definitions.emplace_back(name, work(name).definition);
    }

    const Names& shared() {
        if (common.empty())
            for (const auto& [name, recipe] : recipes)
                if (recipe.shared && recipe.kind() != "panel") gather(name, {}, common);
        return common;
    }
};

Art::Art(const std::filesystem::path& pictureSet, const std::vector<std::filesystem::path>& recipes)
    : studio(std::make_unique<Studio>(pictureSet, recipes)) {}

Art::~Art() = default;

bool Art::has(std::string_view symbol) const {
    return studio->has(symbol);
}

std::vector<std::string> Art::symbols(const std::filesystem::path& recipes) const {
    std::vector<std::string> names;
    for (const auto& [path, text] : studio->files)
        if (path == recipes)
            for (const DataNode& line : text.children())
                if (line.word(0) != "colour" && line.word(0) != "panel")
                    names.push_back(levelOf(path) + line.word(1));
    return names;
}

Rect Art::bounds(std::string_view symbol, int frame) {
    return studio->bounds(symbol, frame);
}

const std::vector<Move>& Art::moves(std::string_view symbol) const {
    return studio->work(symbol).moves;
}

const Timeline* Art::timeline(std::string_view symbol) {
    return studio->timeline(symbol);
}

Point Art::mark(std::string_view symbol, std::string_view mark) const {
    const Pose pose = this->mark(symbol, mark, 1);
    return {pose.x, pose.y};
}

Pose Art::mark(std::string_view symbol, std::string_view mark, int frame) const {
    if (studio->isFigure(symbol)) return studio->puppet(std::string(symbol)).mark(mark, frame);
    const auto& marks = studio->work(symbol).marks;
    Pose pose;
    if (const auto found = marks.find(mark); found != marks.end()) {
        pose.x = found->second.x;
        pose.y = found->second.y;
    }
    return pose;
}

void Art::addTo(PackageContent& package, std::string_view symbol) {
    studio->add(package, symbol, studio->shared());
}

void Art::addWhole(PackageContent& package, std::string_view symbol) {
    studio->add(package, symbol, {});
}
