/*
 * Reduces each still as it is added and lays them all out in a grid when the sheet is saved. Only
 * the small copies are kept, and the size of the picture follows from how many there are.
 */
#include "rehearsal/ContactSheet.h"

#include "device/OffscreenCanvas.h"

#include <algorithm>

namespace {

constexpr int gap = 6; // pixels around each still
constexpr int channels = 4;

} // namespace

ContactSheet::ContactSheet(int columns, int reduction)
    : columns(columns)
    , reduction(reduction)
    , cellWidth(stillWidth / reduction)
    , cellHeight(stillHeight / reduction) {}

void ContactSheet::add(const Bytes& still) {
    // Averages one square block for one channel. With a reduction of 3 that is 9 pixels, and a
    // cell is 426 by 240; the two columns of the still that are left over go unused.
    const auto average = [&](int x, int y, int channel) {
        int sum = 0;
        for (int row = y * reduction; row < (y + 1) * reduction; ++row)
            for (int column = x * reduction; column < (x + 1) * reduction; ++column)
                sum += still.data()[(row * stillWidth + column) * channels + channel];
        return sum / (reduction * reduction);
    };
    auto& cell = cells.emplace_back();
    for (int y = 0; y < cellHeight; ++y)
        for (int x = 0; x < cellWidth; ++x)
            for (int channel = 0; channel < channels; ++channel)
                cell.push_back(average(x, y, channel));
}

void ContactSheet::save(const std::filesystem::path& path) const {
    const int count = cells.size();
    // Fewer stills than columns make the picture narrower. Five stills in 4 columns need (5 + 3) /
    // 4 = 2 rows.
    const int width = gap + std::min(count, columns) * (cellWidth + gap);
    const int height = gap + (count + columns - 1) / columns * (cellHeight + gap);
    std::vector<std::uint8_t> pixels(width * height * channels);
    // The bytes start at zero, so this makes the gaps and empty places opaque black.
    for (std::size_t alpha = channels - 1; alpha < pixels.size(); alpha += channels)
        pixels[alpha] = 255;
    for (int index = 0; index < count; ++index) {
        const int left = gap + index % columns * (cellWidth + gap);
        const int top = gap + index / columns * (cellHeight + gap);
        for (int y = 0; y < cellHeight; ++y)
            std::copy_n(&cells[index][y * cellWidth * channels], cellWidth * channels,
                        &pixels[((top + y) * width + left) * channels]);
    }
    savePicture(path, width, height, Bytes(std::move(pixels)));
}
