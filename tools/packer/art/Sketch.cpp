/*
 * Gathers the shapes of a picture in one string of SVG. Pen draws them one by one, first those on
 * the recipe's own line and then those below it, while lines for marks and the tile add no shapes.
 */
#include "tools/packer/art/Sketch.h"

#include "tools/packer/art/Pen.h"

Sketch::Sketch(const DataNode& recipe, std::size_t first, const Sources& sources) {
    const Pen pen(sources);
    // A shape starts at the first word and after each comma; the words between belong to the shape
    // before them.
    for (std::size_t word = first; recipe.has(word); ++word)
        if (word == first || recipe.word(word - 1) == ",") shapes += pen.draw(recipe, word);
    for (const DataNode& line : recipe.children()) {
        WordReader words(line);
        if (words.take("mark")) {
            const std::string& name = words.word("the mark's name");
            marks[name] = words.point();
        } else if (words.take("tile")) {
            for (double* side : {&tile.x, &tile.y, &tile.width, &tile.height})
                *side = words.number("the tile's left, top, width and height");
        } else {
            shapes += pen.draw(line);
        }
    }
    // Marks or a tile alone don't make a picture.
    if (shapes.empty()) recipe.fail("something to draw");
}

std::string Sketch::placed(const std::string& svg, const Pose& pose) {
    return Placing{pose.x, pose.y, pose.scaleX, pose.scaleY, pose.rotation, pose.alpha}.around(svg);
}

Sketch::Sketch(std::string_view subject, const PictureSet& pictureSet) {
    for (const std::string& shape : pictureSet.shapes(subject)) shapes += shape;
    const double scale = PictureSet::usualSize / PictureSet::sheet;
    shapes = standing(Placing{.scaleX = scale, .scaleY = scale}.around(shapes));
}
