// The Art makes the pictures of the game from short recipes. A recipe puts together subjects of the
// open picture set and plain shapes; a figure has joints, and moves such as "walk" and "jump".
//
// Every picture is a symbol with a name. The shared ones, under assets/art, come with the sound
// library's package, which is loaded before any level; a level's own, under levels/<codename>/art,
// come with the level and are named "<codename>/<name>". Any subject of the picture set can also be
// used as it is, as "emoji/<subject>", and comes with the package that uses it.
//
// A recipe file has one recipe after another:
//
//     colour NAME SIX-DIGITS        a colour by name, for all files
//     picture NAME ...              one texture; what can be drawn, art/Sketch.h tells
//     clip NAME FRAMES              symbols that stand and move together, see art/ClipRecipe.h
//     panel NAME                    a clip for any width, used as "border/568" for 568 units or
//                                   as "meadow/4" for a quarter of the stage
//     figure NAME                   a paper puppet, see art/PuppetPlan.h
//     each 15                       the recipes below it, with N as 1, 2 and so on up to 15
//     levels FILE                   the buttons of the level map, see art/LevelStrip.h
#pragma once

#include "stage/Geometry.h"
#include "stage/Package.h"
#include "stage/Timeline.h"

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A stretch of a figure's frames that shows one move.
struct Move {
    std::string name;
    int from = 1, to = 1;
    bool loops = false;
    double carries = 0; // how far the figure gets while the move plays once
};

class Art {
public:
    // `pictureSet` is the picture set's JSON file, `recipes` the files to read.
    Art(const std::filesystem::path& pictureSet, const std::vector<std::filesystem::path>& recipes);
    ~Art();

    bool has(std::string_view symbol) const;

    // The symbols of one of the recipe files, in its order; panels, which need a width, left out.
    std::vector<std::string> symbols(const std::filesystem::path& recipes) const;

    // What the symbol covers in a frame, around its own origin. A thing's origin is where it
    // touches the ground, in its middle.
    Rect bounds(std::string_view symbol, int frame = 1);

    // The moves of a figure or a thing; none for a plain picture.
    const std::vector<Move>& moves(std::string_view symbol) const;

    // What the frames of a symbol show; a null pointer for a plain picture.
    const Timeline* timeline(std::string_view symbol);

    // A place that the recipe marks, such as "stand", "climb" or "hand"; the origin without one.
    Point mark(std::string_view symbol, std::string_view mark) const;

    // The same on a figure that moves: where the mark is in a frame and how it is turned.
    Pose mark(std::string_view symbol, std::string_view mark, int frame) const;

    // Puts the symbol, and all that it is made of, into a package that does not have it yet. Shared
    // symbols are left out: they are there when the package is loaded.
    void addTo(PackageContent& package, std::string_view symbol);

    // The same with the shared symbols, for their own package and for those loaded before it.
    void addWhole(PackageContent& package, std::string_view symbol);

private:
    struct Studio;
    std::unique_ptr<Studio> studio;
};
