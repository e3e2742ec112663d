// The PictureSet is the open set of pictures that the game's art is cut from: over a thousand flat,
// bright subjects such as "axe" or "mouse-face", each a handful of shapes on a sheet of 32 by 32.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

class PictureSet {
public:
    static constexpr double sheet = 32;
    static constexpr double usualSize = 320; // what a sheet measures in the game's pictures

    // Reads the set's JSON file; throws a DataError when it can't.
    explicit PictureSet(const std::filesystem::path& file);

    bool has(std::string_view subject) const { return subjects.contains(subject); }

    // The shapes of a subject, each as SVG, the lowest first.
    std::vector<std::string> shapes(std::string_view subject) const;

private:
    std::map<std::string, std::string, std::less<>> subjects;
};
