// The RecipeBook holds all recipes by the names of their symbols.
#pragma once

#include "data/DataNode.h"

#include <deque>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

struct Recipe {
    const DataNode* text = nullptr;
    std::string level; // whose recipe it is, with a slash; empty for those of no level
    bool shared = false;

    const std::string& name() const { return text->word(1); }
    bool makes(std::string_view kind) const { return text->word(0) == kind; }
};

class RecipeBook {
public:
    using Path = std::filesystem::path;

    explicit RecipeBook(const std::vector<Path>& files);

    // The recipe of a symbol and, for a panel, the width in its name; none when there is no such
    // recipe.
    struct Order {
        const Recipe* recipe = nullptr;
        double width = 0;
    };
    Order find(std::string_view symbol) const;

    // The symbols that a file makes, in its order; panels, which need a width, left out.
    std::vector<std::string> symbolsOf(const Path& file) const;

    // All that come with the shared package.
    std::vector<std::string> sharedSymbols() const;

    // What a recipe means by the name of a colour; the word itself when it is none. A level's own
    // colours come before the shared ones.
    const std::string& colour(const std::string& word, const Recipe& user) const;

private:
    void read(const Path& file, DataNode text);
    void add(const Path& file, const DataNode& line);

    std::deque<std::pair<Path, DataNode>> texts; // which stay in place, as recipes point into them
    std::map<std::string, Recipe, std::less<>> recipes;
    std::map<std::string, std::string, std::less<>> palette;
};
