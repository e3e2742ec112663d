// A Sketch is a picture on its way from the recipe to the pixels: shapes as SVG, in design units
// around the picture's origin.
//
// Every line of a recipe is a shape, or a subject or picture with its place:
//
//     circle X Y RADIUS COLOUR
//     oval X Y RADIUS RADIUS COLOUR
//     box X Y WIDTH HEIGHT COLOUR round 20     # stands on X Y with the middle of its lower side
//     limb X Y LENGTH RADIUS RADIUS COLOUR     # hangs down from X Y, with round ends
//     path COLOUR "M0 0 L10 10 Z"
//     line WIDTH COLOUR "M0 0 L10 10"
//     text "Tovarin" X Y SIZE COLOUR font Lobster
//     group X Y                                # of the lines below it
//     pixels X Y SIDE                          # a row in each line below it, such as ..rr.g
//     emoji/axe X Y size 400                   # stands on X Y; 320 by default
//     another-picture X Y                      # of a clip or a figure, its first frame
//
// then, in any order: scale S or scale X Y, turn DEGREES, flip, alpha A, outline WIDTH COLOUR. Of a
// subject, `only 1 4` takes some of its shapes, `without 2` leaves some away, `dye OLD NEW` gives
// one of its colours another. Lines below a shape are painted onto it: what would go over its edge
// does not show. A colour is six hexadecimal digits or a name, and "a..b" runs from a above to b
// below. Pixels have colours with names of one letter, and where there is a dot there is none.
#pragma once

#include "stage/Geometry.h"
#include "stage/Timeline.h"
#include "tools/packer/art/PictureSet.h"
#include "tools/packer/art/WordReader.h"

#include <functional>
#include <map>
#include <string>

class Sketch {
public:
    // Where names in a recipe lead to.
    struct Sources {
        const PictureSet& pictureSet;
        std::function<const std::string&(const std::string& word)> colour;
        std::function<const Sketch&(const std::string& name, const DataNode& line)> picture;
    };

    // A picture of the shapes on the recipe's own line from the word at `first` on, with commas
    // between them, and of those on the lines below it.
    Sketch(const DataNode& recipe, std::size_t first, const Sources& sources);

    // A subject of the picture set as it is, standing on the origin.
    Sketch(std::string_view subject, const PictureSet& pictureSet);

    // Of shapes that are drawn already.
    explicit Sketch(std::string shapes)
        : shapes(std::move(shapes)) {}

    const std::string& svg() const { return shapes; }

    // Shapes where a pose puts them.
    static std::string placed(const std::string& svg, const Pose& pose);

    std::map<std::string, Point, std::less<>> marks;

    // The picture covers exactly this rectangle and its edges are sharp, so that pieces can be put
    // side by side or stretched; empty for other pictures.
    Rect tile;

private:
    std::string shapes;
};
