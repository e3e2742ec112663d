// Draws symbols to a PNG file, to be looked at:
//
//     look hero.png hero              every picture named, side by side
//     look walk.png hero --move walk  every frame of a move
//     look scene.png scene --stage    the whole stage as the game's window shows it
#include "data/DataError.h"
#include "device/Paper.h"
#include "stage/Painter.h"
#include "tools/packer/Art.h"

#include <CLI/CLI.hpp>
#include <algorithm>
#include <cmath>
#include <iostream>

namespace {

struct View {
    std::string symbol;
    int frame;
};

std::vector<std::filesystem::path> recipesIn(const std::filesystem::path& root) {
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(root / "assets")) {
        const auto path = entry.path();
        if (entry.is_regular_file() &&
            (path.filename() == "art" || path.parent_path().filename() == "art"))
            files.push_back(path);
    }
    for (const auto& level : std::filesystem::directory_iterator(root / "levels"))
        if (std::filesystem::exists(level.path() / "art")) files.push_back(level.path() / "art");
    std::ranges::sort(files);
    return files;
}

// Paper draws without smoothing; a picture drawn larger and reduced looks as it does on a screen.
constexpr int fineness = 3;

void save(const Paper& paper, int width, int height, const std::filesystem::path& output) {
    const Bytes fine = paper.pixels();
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int v = 0; v < fineness; ++v)
                    for (int u = 0; u < fineness; ++u)
                        sum += fine.data()[4 * ((y * fineness + v) * width * fineness +
                                                x * fineness + u) +
                                           channel];
                pixels.push_back(sum / (fineness * fineness));
            }
    savePicture(output, width, height, Bytes(std::move(pixels)));
}

} // namespace

int main(int count, char** words) {
    CLI::App app{"Draws symbols of the art to a PNG file"};
    std::filesystem::path output, root = ".";
    std::vector<std::string> symbols;
    std::vector<std::filesystem::path> more;
    std::string move;
    double scale = 0.5625;
    int frame = 1, step = 1;
    bool stage = false;
    app.add_option("output", output)->required();
    app.add_option("symbols", symbols)->required();
    app.add_option("--root", root, "the project's folder");
    app.add_option("--recipes", more, "further recipe files");
    app.add_option("--move", move, "a move to show frame by frame");
    app.add_option("--frame", frame, "the frame to show");
    app.add_option("--step", step, "show every so many frames of the move");
    app.add_option("--scale", scale, "pixels for a design unit");
    app.add_flag("--stage", stage, "show the whole stage");
    CLI11_PARSE(app, count, words);

    try {
        auto recipes = recipesIn(root);
        recipes.insert(recipes.end(), more.begin(), more.end());
        Art art(root / "node_modules/@iconify-json/fluent-emoji-flat/icons.json", recipes);

        std::vector<View> views;
        PackageContent content;
        for (const std::string& symbol : symbols) {
            art.addWhole(content, symbol);
            if (move.empty()) views.push_back({symbol, frame});
            for (const Move& there : art.moves(symbol))
                if (there.name == move)
                    for (int at = there.from; at <= there.to; at += step)
                        views.push_back({symbol, at});
        }
        if (views.empty()) throw DataError("there is no such move");

        Rect cell;
        for (const View& view : views) cell = cell.unite(art.bounds(view.symbol, view.frame));
        const double margin = stage ? 0 : 10 / scale;
        if (stage) cell = {0, 0, 2272, 1280};
        const double width = cell.width + 2 * margin, height = cell.height + 2 * margin;
        const int columns = std::clamp(int(1600 / (width * scale)), 1, int(views.size()));
        const int rows = (int(views.size()) + columns - 1) / columns;

        ClassSpace classes;
        const Package package(std::move(content), classes);
        const int pixelsWide = std::lround(columns * width * scale);
        const int pixelsHigh = std::lround(rows * height * scale);
        Paper paper(pixelsWide * fineness, pixelsHigh * fineness);
        paper.canvas().clear({200, 225, 235, 255});
        for (std::size_t place = 0; place < views.size(); ++place) {
            const NodeRef node = classes.make(views[place].symbol);
            if (auto clip = std::dynamic_pointer_cast<Clip>(node))
                clip->gotoAndStop(views[place].frame);
            const double x = place % columns * width + margin - cell.x;
            const double y = place / columns * height + margin - cell.y;
            const double size = scale * fineness;
            Painter(paper.canvas()).draw(*node, Matrix::placing(x * size, y * size, size, size, 0));
        }
        save(paper, pixelsWide, pixelsHigh, output);
    } catch (const DataError& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
