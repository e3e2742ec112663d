/*
 * Makes the symbols that recipes and the picture set describe, and puts them into packages
 * together with their parts. Art hands its calls to Studio, where work makes a symbol at its first
 * use and keeps it. Pictures go through sketch and print, clips through ClipRecipe and figures
 * through Puppet. These ask for further symbols through the functions of sourcesOf, which lead
 * back to work, so making is recursive. References to finished things are handed out freely, which
 * the maps allow because they do not move their elements.
 */
#include "tools/packer/Art.h"

#include "data/DataError.h"
#include "tools/packer/art/ClipRecipe.h"
#include "tools/packer/art/Print.h"
#include "tools/packer/art/Puppet.h"
#include "tools/packer/art/RecipeBook.h"
#include "tools/packer/art/Sketch.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

namespace {

// std::less<> lets a string_view be looked up without making a string of it. An unordered or flat
// container could not simply take the map's place, as references into it are held while more is
// added.
template <class Thing>
using ByName = std::map<std::string, Thing, std::less<>>;
using Names = std::set<std::string, std::less<>>;

// A symbol as it comes out of the studio.
struct Work {
    Definition definition;
    Rect ink; // of a picture
    std::vector<Move> moves;
    ByName<Point> marks;
};

} // namespace

// The Studio makes symbols when they are first asked for.
struct Art::Studio {
    // The constructor of Art fills pictureSet and book by position, so these two must stay first
    // and in this order.
    PictureSet pictureSet;
    RecipeBook book;
    ByName<Sketch> sketches;
    ByName<Puppet> puppets;
    ByName<Work> works;
    Names begun;  // to notice what is made of itself
    Names common; // the shared symbols with all their parts

    bool has(std::string_view symbol) const {
        return symbol.starts_with("emoji/") ? pictureSet.has(symbol.substr(6))
                                            : book.find(symbol).recipe != nullptr;
    }

    // Whatever has no recipe is a subject of the picture set.
    bool isPicture(std::string_view symbol) const {
        // A name that nobody knows counts as a picture too, so has must be asked where that
        // matters, as work does.
        const Recipe* recipe = book.find(symbol).recipe;
        return !recipe || recipe->makes("picture");
    }

    bool isFigure(std::string_view symbol) const {
        const Recipe* recipe = book.find(symbol).recipe;
        return recipe && recipe->makes("figure");
    }

    // The symbol that a recipe means by a name. A level's own symbols come before the shared ones,
    // but a recipe can use the shared symbol that has its name.
    std::string named(const std::string& name, const Recipe& from, const DataNode& line) const {
        // A level's recipe that uses its own name gets the shared symbol instead of itself. A
        // shared recipe has nothing to fall back on, and its own name leads to itself.
        const bool itself = !from.level.empty() && name == from.name();
        if (has(from.level + name) && !itself) return from.level + name;
        if (!has(name)) line.fail("a symbol that there is instead of " + name);
        return name;
    }

    // Fails when the making of a symbol has led back to the symbol.
    template <class Make>
    auto making(const std::string& symbol, Make make) {
        // The name stays in begun while its parts are made. If a needs b and b needs a, the second
        // insertion of a fails and ends what would otherwise be an endless recursion.
        if (!begun.insert(symbol).second)
            throw DataError("the recipe of " + symbol + " is made of itself");
        auto made = make();
        begun.erase(symbol);
        return made;
    }

    const Work& work(std::string_view symbol) {
        if (const auto found = works.find(symbol); found != works.end()) return found->second;
        if (!has(symbol)) throw DataError("there is no picture " + std::string(symbol));
        const std::string name(symbol);
        // A picture is not wrapped in making here, because sketch does that itself; twice in
        // begun, each picture with a recipe would seem to be made of itself.
        Work made = isPicture(symbol) ? picture(name) : making(name, [&] {
            return isFigure(symbol) ? figure(name) : clip(book.find(symbol));
        });
        // Stored only when finished. Making it may have added other works in the meantime, which
        // is why the earlier search result is not used again.
        return works.emplace(name, std::move(made)).first->second;
    }

    Work picture(const std::string& symbol) {
        const Sketch& drawn = sketch(symbol);
        // A tile sets its own extent; otherwise the extent is measured from what is drawn.
        const Rect ink = drawn.tile.empty() ? inkOf(drawn.svg()) : drawn.tile;
        return {print(drawn.svg(), drawn.tile), ink, {}, drawn.marks};
    }

    const Sketch& sketch(const std::string& symbol) {
        if (const auto found = sketches.find(symbol); found != sketches.end()) return found->second;
        // A clip or figure can serve as a drawing too, in the shape of its first frame.
        if (!isPicture(symbol))
            return sketches.emplace(symbol, Sketch(still(symbol, 1))).first->second;
        Sketch made = making(symbol, [&] {
            if (symbol.starts_with("emoji/")) return Sketch(symbol.substr(6), pictureSet);
            const Recipe& recipe = *book.find(symbol).recipe;
            // Lets a recipe build on another symbol's sketch. The reference stays good while
            // further sketches are added.
            const auto source = [&](const std::string& name,
                                    const DataNode& line) -> const Sketch& {
                return sketch(named(name, recipe, line));
            };
            const auto colour = [&](const std::string& word) -> const std::string& {
                return book.colour(word, recipe);
            };
            return Sketch(*recipe.text, 2, {pictureSet, colour, source});
        });
        return sketches.emplace(symbol, std::move(made)).first->second;
    }

    // What a symbol shows in a frame, as shapes.
    std::string still(const std::string& symbol, int frame) {
        const Timeline* timeline = this->timeline(symbol);
        if (!timeline) return sketch(symbol).svg();
        std::string svg;
        for (const Part& part : timeline->parts) {
            if (frame < part.from || frame > part.to) continue;
            const Pose pose = part.poseAt(frame);
            // Frames count from 1, so a pose that shows 0 or less is taken as the first.
            svg += Sketch::placed(still(part.symbol, std::max(1, pose.shows)), pose);
        }
        return svg;
    }

    Work clip(const RecipeBook::Order& order) {
        ClipRecipe read(*order.recipe->text, order.width, sourcesOf(*order.recipe, order.width));
        // The ink stays empty, since bounds works out a clip's extent from its parts.
        return {std::make_shared<Timeline>(std::move(read.timeline)),
                {},
                std::move(read.moves),
                std::move(read.marks)};
    }

    Work figure(const std::string& symbol) {
        const Puppet& puppet = this->puppet(symbol);
        // A figure's marks stay empty here, because Art::mark asks the puppet, whose marks depend
        // on the frame.
        return {std::make_shared<Timeline>(puppet.timeline()), {}, puppet.moves(), {}};
    }

    const Puppet& puppet(const std::string& symbol) {
        if (const auto found = puppets.find(symbol); found != puppets.end()) return found->second;
        const Recipe& recipe = *book.find(symbol).recipe;
        const DataNode& line = *recipe.text;
        const PuppetPlan* like = nullptr;
        if (line.has(2) && line.word(2) == "like") {
            const std::string model = named(line.word(3, "another figure"), recipe, line);
            if (!isFigure(model) || model == symbol) line.fail("another figure");
            // Points into puppets, where the model remains while this plan is read from it.
            like = &puppet(model).plan();
        }
        Puppet made(PuppetPlan::read(line, like, sourcesOf(recipe, 0)));
        return puppets.emplace(symbol, std::move(made)).first->second;
    }

    ClipRecipe::Sources sourcesOf(const Recipe& recipe, double width) {
        // width is copied because it ends with this call, while the functions live on in Sources.
        // The recipe is held by reference and must outlive them.
        const auto symbol = [&, width](const std::string& name, const DataNode& line) {
            // A panel within a panel is as wide.
            const std::string panel = name + "/" + std::to_string(std::lround(width));
            // With a width of 299.6, "box" is looked for as "box/300" first and then as plain
            // "box".
            const std::string found = named(has(panel) ? panel : name, recipe, line);
            if (!isPicture(found)) work(found); // which notices a clip that is made of itself
            return found;
        };
        const auto frame = [&](const std::string& symbol, const std::string& label,
                               const DataNode& line) {
            // The first label of that name counts; a picture has no labels and so fails.
            if (const Timeline* timeline = this->timeline(symbol))
                for (const Label& there : timeline->labels)
                    if (there.name == label) return there.frame;
            line.fail("a label that " + symbol + " has instead of " + label);
        };
        const auto widthOf = [&](const std::string& symbol) { return bounds(symbol, 1).width; };
        const auto move = [&](const std::string& symbol, const std::string& name,
                              const DataNode& line) {
            for (const Move& there : work(symbol).moves)
                if (there.name == name) return there;
            line.fail("a move that " + symbol + " has instead of " + name);
        };
        return {symbol, frame, widthOf, move};
    }

    // None for a picture, which is not drawn for this.
    const Timeline* timeline(std::string_view symbol) {
        if (isPicture(symbol)) return nullptr;
        // Clips and figures both hold a Timeline, so this get does not throw for them. The pointer
        // belongs to works and lasts as long as the Studio.
        return std::get<std::shared_ptr<const Timeline>>(work(symbol).definition).get();
    }

    // Unites the rectangles around the placed parts of a frame, down to the ink of the pictures. A
    // frame without parts gives an empty Rect. Around turned parts the result can be larger than
    // what is drawn.
    Rect bounds(std::string_view symbol, int frame) {
        const Timeline* timeline = this->timeline(symbol);
        if (!timeline) return work(symbol).ink;
        Rect all;
        for (const Part& part : timeline->parts) {
            if (frame < part.from || frame > part.to) continue;
            const Pose pose = part.poseAt(frame);
            all = all.unite(Matrix::placing(pose.x, pose.y, pose.scaleX, pose.scaleY, pose.rotation)
                                .around(bounds(part.symbol, std::max(1, pose.shows))));
        }
        return all;
    }

    // The symbol and all that it is made of, less what is there already.
    void gather(const std::string& symbol, const Names& there, Names& needed) {
        // Inserting before going on means that a part used many times is walked through once. A
        // symbol in there ends the walk, so there must already contain that symbol's parts as
        // well.
        if (there.contains(symbol) || !needed.insert(symbol).second) return;
        if (const Timeline* timeline = this->timeline(symbol))
            for (const Part& part : timeline->parts) gather(part.symbol, there, needed);
    }

    void add(PackageContent& package, std::string_view symbol, const Names& there) {
        Names needed;
        gather(std::string(symbol), there, needed);
        // What the package already has, perhaps from an earlier symbol, is not added twice. The
        // set's order makes the new definitions come sorted by name.
        for (const auto& [name, definition] : package.definitions) needed.erase(name);
        for (const std::string& name : needed)
            package.definitions.emplace_back(name, work(name).definition);
    }

    const Names& shared() {
        // Gathered at the first call, with nothing left out, so that common also holds the parts
        // of the shared symbols, as gather needs.
        if (common.empty())
            for (const std::string& symbol : book.sharedSymbols()) gather(symbol, {}, common);
        return common;
    }
};

Art::Art(const std::filesystem::path& pictureSet, const std::vector<std::filesystem::path>& recipes)
    : studio(new Studio{PictureSet(pictureSet), RecipeBook(recipes)}) {}

// Defaulted here, where Studio is a complete type and can be deleted.
Art::~Art() = default;

bool Art::has(std::string_view symbol) const {
    return studio->has(symbol);
}

std::vector<std::string> Art::symbols(const std::filesystem::path& recipes) const {
    return studio->book.symbolsOf(recipes);
}

Rect Art::bounds(std::string_view symbol, int frame) {
    return studio->bounds(symbol, frame);
}

// Although const, this may make the symbol first, and it fails for one that does not exist.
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
    // A figure's marks move with its frames; those of other symbols are fixed, and the frame is
    // ignored. A mark that is not there gives a default Pose and no error.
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
    // Leaves out the shared symbols and their parts, so the package needs them from elsewhere;
    // addWhole puts them in.
    studio->add(package, symbol, studio->shared());
}

void Art::addWhole(PackageContent& package, std::string_view symbol) {
    studio->add(package, symbol, {});
}
