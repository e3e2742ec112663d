// The Art makes the pictures of the game from short recipes. A recipe puts together subjects of the
// open picture set and plain shapes; a figure has joints, and moves such as "walk" and "jump".
//
// Every picture is a symbol with a name. The shared ones, under assets/art, come with the sound
// library's package, which is loaded before any level; a level's own, under levels/<codename>/art,
// come with the level and are named "<codename>/<name>". Any subject of the picture set can also be
// used as it is, as "emoji/<subject>", and comes with the package that uses it.
#pragma once

#include "stage/Geometry.h"
#include "stage/Package.h"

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
    double carries = 0; // how far one round of a walk takes the figure
};

class Art {
public:
    // `pictureSet` is the picture set's JSON file, `recipes` the files to read.
    Art(const std::filesystem::path& pictureSet, const std::vector<std::filesystem::path>& recipes);
    ~Art();

    bool has(std::string_view symbol) const;

    // What the symbol covers, around its own origin. A thing's origin is where it touches the
    // ground, in its middle.
    Rect bounds(std::string_view symbol);

    // The moves of a figure; none for a plain picture.
    const std::vector<Move>& moves(std::string_view symbol) const;

    // A place that the recipe marks, such as "stand", "climb" or "hand"; the origin without one.
    Point mark(std::string_view symbol, std::string_view mark) const;

    // Puts the symbol, and all that it is made of, into a package that does not have it yet.
    void addTo(PackageContent& package, std::string_view symbol);

private:
    struct Studio;
    std::unique_ptr<Studio> studio;
};
