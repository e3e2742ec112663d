/*
 * Makes symbols when they are first asked for, and keeps them. work finds out the kind of a symbol
 * and has it made as a picture, clip or figure; pictures come from a Sketch, figures from a Puppet
 * and clips from a ClipRecipe. These ask back for the symbols they use, so making one symbol can
 * make others first, and begun notices when that runs in a circle. Bounds, marks and moves are
 * read from what was made. Packages get a symbol together with its parts, found by following the
 * timelines.
 */
#include "tools/packer/art/Art.h"

#include "data/DataError.h"
#include "tools/packer/art/Print.h"

#include <algorithm>
#include <cmath>

Art::Art(const Path& pictureSet, const std::vector<Path>& recipes)
    : pictureSet(pictureSet)
    , book(recipes) {}

bool Art::has(std::string_view symbol) const {
    // 6 is the length of "emoji/"; the rest is the subject's name in the picture set.
    return symbol.starts_with("emoji/") ? pictureSet.has(symbol.substr(6))
                                        : book.find(symbol).recipe != nullptr;
}

std::vector<std::string> Art::symbols(const Path& recipes) const {
    return book.symbolsOf(recipes);
}

// Whatever has no recipe is a subject of the picture set.
std::string_view Art::kindOf(std::string_view symbol) const {
    const Recipe* const recipe = book.find(symbol).recipe;
    return recipe ? std::string_view(recipe->text->word(0)) : "picture";
}

// The symbol that a recipe means by a name. A level's own symbols come before the shared ones, but
// a recipe can use the shared symbol that has its name.
std::string Art::named(const std::string& name, const Recipe& from, const DataNode& line) const {
    // A level's recipe "tree" that uses "tree" would otherwise mean itself; this way it gets the
    // shared "tree". A shared recipe has no level, so there the name does mean the recipe itself.
    const bool itself = !from.level.empty() && name == from.name();
    if (has(from.level + name) && !itself) return from.level + name;
    if (!has(name)) line.fail("a symbol that there is instead of " + name);
    return name;
}

void Art::fail(const std::string& symbol, const std::string& expected) const {
    // With a recipe the error can point to its text; a subject of the picture set has none, so the
    // symbol's name has to do.
    if (const Recipe* recipe = book.find(symbol).recipe) recipe->text->fail(expected);
    throw DataError(symbol + ": expected " + expected);
}

template <class Make>
auto Art::making(const std::string& symbol, Make make) {
    // The insertion fails if the symbol is being made already, as when a uses b and b uses a.
    if (!begun.insert(symbol).second) fail(symbol, "something else than " + symbol + " itself");
    auto made = make();
    begun.erase(symbol);
    return made;
}

// The reference stays good while further symbols are made, because a std::map doesn't move its
// entries. Another kind of container could break callers that hold on to it.
const Art::Work& Art::work(std::string_view symbol) {
    if (const auto found = works.find(symbol); found != works.end()) return found->second;
    if (!has(symbol)) throw DataError("there is no picture " + std::string(symbol));
    const std::string name(symbol);
    const std::string_view kind = kindOf(symbol);
    // A picture isn't wrapped in making here, because draw does that for the same symbol; a second
    // entry in begun would look like a picture made of itself.
    Work made = kind == "picture"
                    ? picture(name)
                    : making(name, [&] { return kind == "figure" ? figure(name) : clip(name); });
    return works.emplace(name, std::move(made)).first->second;
}

Art::Work Art::picture(const std::string& symbol) {
    const Sketch& drawn = sketch(symbol);
    // A tile is printed at its stated size, which then counts as its ink. Other pictures are cut
    // to what can be seen of them, and a picture with nothing to see is an error.
    if (!drawn.tile.empty())
        return {printTile(drawn.svg(), drawn.tile), drawn.tile, {}, drawn.marks};
    const Rect ink = inkOf(drawn.svg());
    if (ink.empty()) fail(symbol, "something that can be seen");
    return {print(drawn.svg(), ink), ink, {}, drawn.marks};
}

Art::Work Art::clip(const std::string& symbol) {
    const auto [recipe, width] = book.find(symbol);
    ClipRecipe read(*recipe->text, width, sourcesOf(*recipe, width));
    // The ink stays empty, as bounds works out what a clip covers from its parts, frame by frame.
    return {std::make_shared<Timeline>(std::move(read.timeline)),
            {},
            std::move(read.moves),
            std::move(read.marks)};
}

Art::Work Art::figure(const std::string& symbol) {
    const Puppet& puppet = this->puppet(symbol);
    // No marks are stored for a figure: they depend on the frame, so mark asks the puppet for
    // them.
    return {std::make_shared<Timeline>(puppet.timeline()), {}, puppet.moves(), {}};
}

const Sketch& Art::sketch(const std::string& symbol) {
    if (const auto found = sketches.find(symbol); found != sketches.end()) return found->second;
    return sketches.emplace(symbol, draw(symbol)).first->second;
}

Sketch Art::draw(const std::string& symbol) {
    // A clip or figure used within a picture is drawn as it looks in its first frame.
    if (kindOf(symbol) != "picture") return Sketch(still(symbol, 1));
    if (symbol.starts_with("emoji/")) return Sketch(symbol.substr(6), pictureSet);
    const Recipe& recipe = *book.find(symbol).recipe;
    const auto picture = [&](const std::string& name, const DataNode& line) -> const Sketch& {
        return sketch(named(name, recipe, line));
    };
    const auto colour = [&](const std::string& word) -> const std::string& {
        return book.colour(word, recipe);
    };
    // The drawing starts at word 2, after the kind and the name. Names in it are looked up as this
    // recipe means them, and the pictures found are drawn through sketch, which may lead back
    // here; making stops a circle.
    return making(symbol, [&] { return Sketch(*recipe.text, 2, {pictureSet, colour, picture}); });
}

// What a symbol shows in a frame, as shapes.
std::string Art::still(const std::string& symbol, int frame) {
    const Timeline* const timeline = this->timeline(symbol);
    if (!timeline) return sketch(symbol).svg();
    std::string svg;
    for (const Part& part : timeline->parts) {
        // Both ends count: a part from 3 to 5 is there in frames 3, 4 and 5.
        if (frame < part.from || frame > part.to) continue;
        const Pose pose = part.poseAt(frame);
        // Frames count from 1, so a pose that shows a lower number gets the first frame.
        svg += Sketch::placed(still(part.symbol, std::max(1, pose.shows)), pose);
    }
    return svg;
}

// Puppets are kept for good and don't move within the map. The plan that pin borrows and the keys
// of knownMarks point to them.
const Puppet& Art::puppet(const std::string& symbol) {
    if (const auto found = puppets.find(symbol); found != puppets.end()) return found->second;
    return puppets.emplace(symbol, pin(symbol)).first->second;
}

Puppet Art::pin(const std::string& symbol) {
    const Recipe& recipe = *book.find(symbol).recipe;
    const DataNode& line = *recipe.text;
    const PuppetPlan* like = nullptr;
    // "like" and a name let a figure start from the plan of another one. Only figures have a plan,
    // so other kinds are refused, and so is the figure itself.
    if (line.has(2) && line.word(2) == "like") {
        const std::string model = named(line.word(3, "another figure"), recipe, line);
        if (kindOf(model) != "figure" || model == symbol) line.fail("another figure");
        like = &puppet(model).plan();
    }
    return Puppet(PuppetPlan::read(line, like, sourcesOf(recipe)));
}

ClipRecipe::Sources Art::sourcesOf(const Recipe& recipe, double width) {
    // The functions are handed out and used after this call, so width, a mere parameter, is
    // captured as a copy; recipe refers to what the caller holds.
    const auto symbol = [&, width](const std::string& name, const DataNode& line) {
        // A panel within a panel is as wide.
        const std::string panel = name + "/" + std::to_string(std::lround(width));
        // At width 568 the name "border" is tried as "border/568" first, and as plain "border" if
        // there is no such panel.
        const std::string found = named(has(panel) ? panel : name, recipe, line);
        if (kindOf(found) != "picture") work(found); // which notices a clip that is made of itself
        return found;
    };
    const auto frame = [&](const std::string& symbol, const std::string& label,
                           const DataNode& line) {
        const std::optional<int> frame = this->frame(symbol, label);
        if (!frame) line.fail("a label that " + symbol + " has instead of " + label);
        return *frame;
    };
    // The width is that of frame 1, whichever frame the part will show.
    const auto widthOf = [&](const std::string& symbol) { return bounds(symbol, 1).width; };
    const auto move = [&](const std::string& symbol, const std::string& name,
                          const DataNode& line) {
        for (const Move& there : work(symbol).moves)
            if (there.name == name) return there;
        line.fail("a move that " + symbol + " has instead of " + name);
    };
    return {symbol, frame, widthOf, move};
}

const Timeline* Art::timeline(std::string_view symbol) {
    if (kindOf(symbol) == "picture") return nullptr;
    // The plain pointer stays good because works keeps the shared one. knownBounds relies on this
    // too, as it uses the pointer as a key.
    return std::get<std::shared_ptr<const Timeline>>(work(symbol).definition).get();
}

const Part* Art::part(std::string_view symbol, std::string_view name) {
    const Timeline* const timeline = this->timeline(symbol);
    if (!timeline) return nullptr;
    const auto found = std::ranges::find(timeline->parts, name, &Part::name);
    return found == timeline->parts.end() ? nullptr : &*found;
}

std::optional<int> Art::frame(std::string_view symbol, std::string_view label) {
    const Timeline* const timeline = this->timeline(symbol);
    if (!timeline) return std::nullopt;
    const auto found = std::ranges::find(timeline->labels, label, &Label::name);
    return found == timeline->labels.end() ? std::nullopt : std::optional(found->frame);
}

Rect Art::bounds(std::string_view symbol, int frame) {
    const Timeline* const timeline = this->timeline(symbol);
    if (!timeline) return work(symbol).ink;
    // A new entry starts as an empty Rect and grows part by part. The calls for the parts add
    // entries to the same map, which leaves the reference to this one valid.
    const auto [known, fresh] = knownBounds.try_emplace({timeline, frame});
    Rect& all = known->second;
    if (!fresh) return all;
    for (const Part& part : timeline->parts) {
        if (frame < part.from || frame > part.to) continue;
        const Pose pose = part.poseAt(frame);
        all = all.unite(Matrix::placing(pose.x, pose.y, pose.scaleX, pose.scaleY, pose.rotation)
                            .around(bounds(part.symbol, std::max(1, pose.shows))));
    }
    return all;
}

bool Art::hasMark(std::string_view symbol, std::string_view mark) {
    if (kindOf(symbol) == "figure") return puppet(std::string(symbol)).plan().marks.contains(mark);
    return work(symbol).marks.contains(mark);
}

Pose Art::mark(std::string_view symbol, std::string_view mark, int frame) {
    if (kindOf(symbol) == "figure") {
        const Puppet& figure = puppet(std::string(symbol));
        const auto [known, fresh] = knownMarks.try_emplace({&figure, std::string(mark), frame});
        if (fresh) known->second = figure.mark(mark, frame);
        return known->second;
    }
    const auto& marks = work(symbol).marks;
    // For pictures and clips the frame makes no difference: the mark has a place but no turn, and
    // an unknown mark leaves the pose as it was made.
    Pose pose;
    if (const auto found = marks.find(mark); found != marks.end()) {
        pose.x = found->second.x;
        pose.y = found->second.y;
    }
    return pose;
}

const std::vector<Move>& Art::moves(std::string_view symbol) {
    return work(symbol).moves;
}

void Art::addTo(PackageContent& package, std::string_view symbol) {
    // The shared symbols are gathered on the first call, with all their parts, and kept for later
    // calls. A level's clip that uses a shared tree thus brings neither the tree nor its parts.
    if (shared.empty())
        for (const std::string& each : book.sharedSymbols()) gather(each, {}, shared);
    add(package, symbol, shared);
}

void Art::addWhole(PackageContent& package, std::string_view symbol) {
    add(package, symbol, {});
}

void Art::add(PackageContent& package, std::string_view symbol, const Names& there) {
    Names needed;
    gather(std::string(symbol), there, needed);
    // The package's list would take a name twice. Two clips with a common part therefore bring it
    // once, with the first of them.
    for (const auto& [name, definition] : package.definitions) needed.erase(name);
    for (const std::string& name : needed)
        package.definitions.emplace_back(name, work(name).definition);
}

// The symbol and all that it is made of, less what is there already.
void Art::gather(const std::string& symbol, const Names& there, Names& needed) {
    // A symbol gathered before ends the search here, so a part used many times is followed once.
    // Skipping a symbol that is there skips its parts too, which holds because shared was gathered
    // with them.
    if (there.contains(symbol) || !needed.insert(symbol).second) return;
    if (const Timeline* timeline = this->timeline(symbol))
        for (const Part& part : timeline->parts) gather(part.symbol, there, needed);
}
