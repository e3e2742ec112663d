// Draws symbols to a PNG file, to be looked at:
//
//     look out.png hero axe               side by side
//     look out.png hero --move walk       every frame of a move
//     look out.png meadow/1 --stage       as large as the stage
//     look out.png emoji/axe --shapes     a subject of the picture set and each of its shapes
#include "data/DataError.h"
#include "device/OffscreenCanvas.h"
#include "stage/Painter.h"
#include "tools/packer/Stage.h"
#include "tools/packer/art/Art.h"
#include "tools/packer/art/PictureSet.h"

#include <CLI/CLI.hpp>
#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>

namespace {

using Path = std::filesystem::path;

// The command line writes straight into these fields, so the values here are the defaults.
// takeApart() adds to the symbols and recipes before anything is drawn.
struct Wishes {
    Path output, root = ".";
    std::vector<std::string> symbols;
    std::vector<Path> recipes;
    std::string move;
    double scale = 0.5625; // as in the game's window
    int frame = 1, step = 1;
    bool stage = false, shapes = false;

    Path pictureSet() const {
        return root / "node_modules/@iconify-json/fluent-emoji-flat/icons.json";
    }
};

struct View {
    std::string symbol;
    int frame;
};

// Every file of recipes in the project: "art" is the name of the file or of its folder.
std::vector<Path> allRecipes(const Path& root) {
    std::vector<Path> files;
    // A missing folder makes the iterator throw, which ends the program with its message.
    for (const char* place : {"assets", "levels"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root / place)) {
            const Path& file = entry.path();
            const bool art = file.filename() == "art" || file.parent_path().filename() == "art";
            // A folder named "art" counts only for the files directly in it, and a file with an
            // extension is passed over even there.
            if (art && entry.is_regular_file() && !file.has_extension()) files.push_back(file);
        }
    return files;
}

// Wishes for each shape of a subject, in place of the subject.
void takeApart(Wishes& wishes) {
    const Path recipe = std::filesystem::temp_directory_path() / "shapes-to-look-at";
    // The stream is closed when the function returns, so the recipe is complete on disk before
    // main() hands its path to Art.
    std::ofstream text(recipe);
    const PictureSet pictureSet(wishes.pictureSet());
    const std::string subject = wishes.symbols.at(0);
    // Without a slash find() gives npos, and npos + 1 is 0, so "axe" is taken whole just as
    // "emoji/axe" gives "axe".
    const std::string name = subject.substr(subject.find('/') + 1);
    if (!pictureSet.has(name)) throw DataError(subject + " is no subject of the picture set");
    for (std::size_t shape = 1; shape <= pictureSet.shapes(name).size(); ++shape) {
        const std::string number = std::to_string(shape);
        text << "picture shape/" + number + " emoji/" + name + " only " + number + "\n";
        // The symbols already wished for stay in the list, so the subject is drawn first and its
        // shapes follow it.
        wishes.symbols.push_back("shape/" + number);
    }
    wishes.recipes.push_back(recipe);
}

// Without a move each symbol gives one view, in the frame wished for. With one, a symbol gives a
// view for every step of it: frames 5 to 10 with step 2 give 5, 7 and 9. A symbol that lacks the
// move is passed over, and it is an error only when no symbol has it.
std::vector<View> viewsOf(const Wishes& wishes, Art& art) {
    std::vector<View> views;
    for (const std::string& symbol : wishes.symbols) {
        if (wishes.move.empty()) views.push_back({symbol, wishes.frame});
        for (const Move& move : art.moves(symbol))
            for (int at = move.from; move.name == wishes.move && at <= move.to; at += wishes.step)
                views.push_back({symbol, at});
    }
    if (views.empty()) throw DataError("there is no move " + wishes.move);
    return views;
}

// Nothing is smoothed off the screen; a picture drawn larger and reduced looks as it does on a
// screen.
constexpr int fineness = 3;

// Each pixel is the mean of a square of 3 by 3 fine ones, channel by channel: pixel 1 of row 0
// takes columns 3 to 5 of rows 0 to 2. A fine row is width * fineness pixels of four bytes, so the
// canvas must have been made with the same width and height.
void save(const OffscreenCanvas& offscreen, int width, int height, const Path& output) {
    const Bytes fine = offscreen.pixels();
    std::vector<std::uint8_t> pixels;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int v = y * fineness; v < (y + 1) * fineness; ++v)
                    for (int u = x * fineness; u < (x + 1) * fineness; ++u)
                        sum += fine.data()[4 * (v * width * fineness + u) + channel];
                pixels.push_back(sum / (fineness * fineness));
            }
    savePicture(output, width, height, Bytes(std::move(pixels)));
}

// Lays the views out in a grid of equal cells, from left to right and then down. Sizes are in
// design units until they are multiplied by the scale.
void draw(const Wishes& wishes, Art& art) {
    const std::vector<View> views = viewsOf(wishes, art);
    Rect cell{0, 0, stageWidth, stageHeight};
    if (!wishes.stage) {
        cell = {};
        // One cell has to hold every view, and all are drawn from the same origin in it, so the
        // frames of a move keep their places relative to each other.
        for (const View& view : views) cell = cell.unite(art.bounds(view.symbol, view.frame));
        // Divided by the scale, the margin comes to 10 pixels in the file at any scale.
        const double margin = 10 / wishes.scale;
        cell = {cell.x - margin, cell.y - margin, cell.width + 2 * margin,
                cell.height + 2 * margin};
    }
    const int count = int(views.size());
    // Fills about 1600 pixels across. A cell of 400 units at scale 0.5625 is 225 pixels wide,
    // which gives 7 columns. A wider cell than 1600 still gets one column, and few views leave no
    // empty ones. viewsOf() never returns an empty list, so count is at least 1, as clamp needs.
    const int columns = std::clamp(int(1600 / (cell.width * wishes.scale)), 1, count);
    // Rounds up, so that 10 views in 7 columns take 2 rows.
    const int rows = (count + columns - 1) / columns;
    const int width = int(std::lround(columns * cell.width * wishes.scale));
    const int height = int(std::lround(rows * cell.height * wishes.scale));

    PackageContent content;
    // The content is moved into the package below, so every symbol has to be in it by then.
    for (const std::string& symbol : wishes.symbols) art.addWhole(content, symbol);
    ClassSpace classes;
    const Package package(std::move(content), classes);
    OffscreenCanvas offscreen(width * fineness, height * fineness);
    offscreen.canvas().clear({200, 225, 235, 255});
    const double scale = wishes.scale * fineness;
    for (int place = 0; place < count; ++place) {
        const NodeRef node = classes.make(views[place].symbol);
        // Only a clip has frames to go to; any other node is drawn as it is.
        if (const auto clip = std::dynamic_pointer_cast<Clip>(node))
            clip->gotoAndStop(views[place].frame);
        // Taking cell.x away brings the cell's left edge, which may lie below 0, to its place in
        // the grid. With 7 columns, place 8 is column 1 of row 1, as the whole-number division
        // comes before the product.
        const double x = place % columns * cell.width - cell.x;
        const double y = place / columns * cell.height - cell.y;
        Painter(offscreen.canvas()).draw(*node, {scale, 0, 0, scale, x * scale, y * scale});
    }
    save(offscreen, width, height, wishes.output);
}

} // namespace

int main(int count, char** words) try {
    CLI::App app("Draws pictures of the game to a PNG file.");
    Wishes wishes;
    app.add_option("OUT", wishes.output)->required();
    app.add_option("SYMBOLS", wishes.symbols)->required();
    app.add_option("--move", wishes.move, "show a move frame by frame");
    app.add_option("--step", wishes.step, "show only every so many frames of it");
    app.add_option("--frame", wishes.frame, "show this frame");
    app.add_option("--scale", wishes.scale, "pixels for a design unit");
    app.add_flag("--stage", wishes.stage, "show the whole stage");
    app.add_flag("--shapes", wishes.shapes, "take a subject of the picture set apart");
    app.add_option("--recipes", wishes.recipes, "further recipe files");
    app.add_option("--root", wishes.root, "the project's folder");
    // Returns from main() by itself when the words don't parse or only help is asked for.
    CLI11_PARSE(app, count, words);

    // Has to come before the recipes are gathered, since it adds one of its own.
    if (wishes.shapes) takeApart(wishes);
    std::vector<Path> recipes = allRecipes(wishes.root);
    std::ranges::copy(wishes.recipes, std::back_inserter(recipes));
    Art art(wishes.pictureSet(), recipes);
    draw(wishes, art);
} catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
}
