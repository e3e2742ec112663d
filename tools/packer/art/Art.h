// The Art makes the pictures of the game from short recipes. A recipe puts together subjects of the
// open picture set and plain shapes; a figure has joints, and moves such as "walk" and "jump".
//
// Every picture is a symbol with a name. The shared ones, under assets/art, come with the sound
// library's package, which is loaded before any level; a level's own, under levels/<codename>/art,
// come with the level and are named "<codename>/<name>", or just "<name>" where the recipe says
// "/<name>". Any subject of the picture set can also be used as it is, as "emoji/<subject>", and
// comes with the package that uses it.
//
// A recipe file has one recipe after another:
//
//     colour NAME SIX-DIGITS        a colour by name, for all files
//     picture NAME ...              one texture; what can be drawn, Sketch.h tells
//     clip NAME FRAMES              symbols that stand and move together, see ClipRecipe.h
//     panel NAME                    a clip for any width, used as "border/568" for 568 units or
//                                   as "meadow/4" for a quarter of the stage
//     figure NAME                   a paper puppet, see PuppetPlan.h
//     each 15                       the recipes below it, with N as 1, 2 and so on up to 15
//     letters "abc"                 the same, with N as each of these letters
//     levels FILE                   the buttons of the level map, see LevelStrip.h
#pragma once

#include "stage/Package.h"
#include "tools/packer/art/ClipRecipe.h"
#include "tools/packer/art/Puppet.h"
#include "tools/packer/art/RecipeBook.h"
#include "tools/packer/art/Sketch.h"

#include <optional>
#include <set>

class Art {
public:
    using Path = std::filesystem::path;

    // `pictureSet` is the picture set's JSON file, `recipes` the files to read.
    Art(const Path& pictureSet, const std::vector<Path>& recipes);

    bool has(std::string_view symbol) const;

    // The symbols of one of the recipe files, in its order; panels, which need a width, left out.
    std::vector<std::string> symbols(const Path& recipes) const;

    // What the symbol covers in a frame, around its own origin. A thing's origin is where it
    // touches the ground, in its middle.
    Rect bounds(std::string_view symbol, int frame = 1);

    // The moves of a figure or a thing; none for a plain picture.
    const std::vector<Move>& moves(std::string_view symbol);

    // What the frames of a symbol show; a null pointer for a plain picture.
    const Timeline* timeline(std::string_view symbol);

    // The part of that name, if the symbol has it.
    const Part* part(std::string_view symbol, std::string_view name);

    // The frame of that label, if the symbol has it.
    std::optional<int> frame(std::string_view symbol, std::string_view label);

    // A place that the recipe marks, such as "hand": where it is in a frame, and how it is turned.
    // The origin when there is no such mark.
    bool hasMark(std::string_view symbol, std::string_view mark);
    Pose mark(std::string_view symbol, std::string_view mark, int frame);

    // Puts the symbol, and all that it is made of, into a package that does not have it yet. Shared
    // symbols are left out: they are there when the package is loaded.
    void addTo(PackageContent& package, std::string_view symbol);

    // The same with the shared symbols, for their own package and for those loaded before it.
    void addWhole(PackageContent& package, std::string_view symbol);

private:
    using Names = std::set<std::string, std::less<>>;

    // A symbol as it comes out of its recipe.
    struct Work {
        Definition definition;
        Rect ink; // of a picture
        std::vector<Move> moves;
        std::map<std::string, Point, std::less<>> marks;
    };

    std::string_view kindOf(std::string_view symbol) const;
    std::string named(const std::string& name, const Recipe& from, const DataNode& line) const;

    // Every symbol is made when it is first asked for.
    const Work& work(std::string_view symbol);
    Work picture(const std::string& symbol);
    Work clip(const std::string& symbol);
    Work figure(const std::string& symbol);
    const Sketch& sketch(const std::string& symbol);
    Sketch draw(const std::string& symbol);
    std::string still(const std::string& symbol, int frame);
    const Puppet& puppet(const std::string& symbol);
    Puppet pin(const std::string& symbol);
    ClipRecipe::Sources sourcesOf(const Recipe& recipe, double width = 0);

    // Names the line of the symbol's recipe.
    [[noreturn]] void fail(const std::string& symbol, const std::string& expected) const;

    // Fails when the making of a symbol has led back to the symbol.
    template <class Make>
    auto making(const std::string& symbol, Make make);

    void gather(const std::string& symbol, const Names& there, Names& needed);
    void add(PackageContent& package, std::string_view symbol, const Names& there);

    const PictureSet pictureSet;
    const RecipeBook book;
    std::map<std::string, Work, std::less<>> works;
    std::map<std::string, Sketch> sketches;
    std::map<std::string, Puppet> puppets;
    // The theatre asks for the same ones in clip after clip.
    std::map<std::pair<const Timeline*, int>, Rect> knownBounds;
    std::map<std::tuple<const Puppet*, std::string, int>, Pose> knownMarks;
    std::set<std::string> begun; // to notice what is made of itself
    Names shared;                // the shared symbols with all their parts
};
