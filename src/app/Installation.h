// The Installation is what differs from one installation of the game to another. It stands in a
// text file beside the game's content, which tells what can be set.
#pragma once

#include <filesystem>
#include <map>
#include <string>

struct Installation {
    // What the file lacks stays empty, and a missing file leaves everything so.
    static Installation read(const std::filesystem::path& file);

    std::string version;
    std::map<std::string, std::string> pages;        // web addresses by their names
    std::string projectNumber;                       // of the game at Android's game service
    std::map<std::string, std::string> achievements; // their identifiers there, by key
    std::map<std::string, std::string, std::less<>> troubles; // of the game service

    std::string page(const std::string& name) const {
        const auto found = pages.find(name);
        return found == pages.end() ? "" : found->second;
    }
};
