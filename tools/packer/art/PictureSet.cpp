/*
 * Loads a JSON file of SVG bodies by name and takes a body apart into its outermost elements, so
 * that a recipe can keep or drop them one by one. The bodies stay as they were read; shapes() cuts
 * and respells copies at each call.
 */
#include "tools/packer/art/PictureSet.h"

#include "data/DataError.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace {

// The outermost elements of a piece of SVG.
std::vector<std::string> elements(std::string_view svg) {
    std::vector<std::string> found;
    int depth = 0;
    std::size_t start = 0;
    for (std::size_t at = svg.find('<'); at != svg.npos; at = svg.find('<', at)) {
        const std::size_t end = svg.find('>', at);
        // A closing tag leads one level up, an opening one down, and one that ends in "/>" stays.
        // A piece is complete when the depth is back at 0, so "<g><path/></g>" is one element.
        if (svg[at + 1] == '/')
            --depth;
        else if (svg[end - 1] != '/')
            ++depth;
        at = end + 1;
        if (depth > 0) continue;
        found.emplace_back(svg.substr(start, at - start));
        start = at;
    }
    return found;
}

// Writes every colour with six digits, "#fff" as "#ffffff".
void spellColours(std::string& svg) {
    for (std::size_t at = svg.find("\"#"); at != svg.npos; at = svg.find("\"#", at + 1))
        if (svg.find('"', at + 1) == at + 5)
            for (const std::size_t digit : {at + 4, at + 3, at + 2})
                svg.insert(digit, 1, svg[digit]);
}

} // namespace

PictureSet::PictureSet(const std::filesystem::path& file) {
    std::ifstream stream(file);
    if (!stream) throw DataError(file.string() + " can't be read: is the picture set installed?");
    try {
        const nlohmann::json set = nlohmann::json::parse(stream);
        for (const auto& [name, icon] : set.at("icons").items())
            subjects.emplace(name, icon.at("body").get<std::string>());
    } catch (const nlohmann::json::exception& error) {
        throw DataError(file.string() + " is no picture set: " + error.what());
    }
}

std::vector<std::string> PictureSet::shapes(std::string_view subject) const {
    // The subject must exist: ask has() first.
    const std::string& body = subjects.find(subject)->second;
    std::vector<std::string> shapes = elements(body);

    // Nearly every subject has one group around all its shapes.
    constexpr std::string_view open = "<g fill=\"none\">", close = "</g>";
    // With a single outermost element, the "</g>" at the end belongs to this group and both can be
    // cut off.
    if (shapes.size() == 1 && body.starts_with(open))
        shapes = elements(
            std::string_view(body).substr(open.size(), body.size() - open.size() - close.size()));
    for (std::string& shape : shapes) spellColours(shape);
    return shapes;
}
