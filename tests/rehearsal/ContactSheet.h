// A ContactSheet is many stills of the game in one picture, reduced, row by row.
#pragma once

#include "data/Bytes.h"

#include <filesystem>
#include <vector>

class ContactSheet {
public:
    static constexpr int stillWidth = 1280, stillHeight = 720;

    // Each still takes the part of its width and height that `reduction` says: 2 for a half.
    ContactSheet(int columns, int reduction);

    void add(const Bytes& still); // four bytes a pixel
    std::size_t size() const { return cells.size(); }
    void save(const std::filesystem::path& path) const;

private:
    int columns, reduction;
    int cellWidth, cellHeight;
    std::vector<std::vector<std::uint8_t>> cells;
};
