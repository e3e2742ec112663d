/*
 * Turns a line of a recipe into SVG text: draw() reads the first word and hands the rest to the
 * method for that kind. One WordReader passes through them by reference, so the order in which
 * they read is the order in which a recipe must be written, with the words that finish() knows at
 * the end. Lines below a group or a shape go through drawAll() back into draw(), so they can nest.
 * The result counts on a page whose fill is none, as open() in Print.cpp makes it.
 */
#include "tools/packer/art/Pen.h"

#include <functional>
#include <sstream>

namespace {

// The search goes on behind the inserted text, so that "&" can become "&amp;" without being found
// again.
void replaceAll(std::string& text, const std::string& old, const std::string& by) {
    for (std::size_t at = text.find(old); at != text.npos; at = text.find(old, at + by.size()))
        text.replace(at, old.size(), by);
}

// The outline of a shape, as an element that still lacks its colour and its end.
std::string limb(WordReader& words) {
    const double length = words.number("its length");
    const double top = words.number("half its width"), end = words.numberOr(top);
    // Two half circles joined by straight sides. With length 100 and half widths 20 and 10 it runs
    // from -20 0 over the top to 20 0, down to 10 100 and round below to -10 100, so it reaches
    // from y -20 to 110.
    std::ostringstream form;
    form << "<path d=\"M" << -top << " 0A" << top << ' ' << top << " 0 0 1 " << top << " 0L" << end
         << ' ' << length << 'A' << end << ' ' << end << " 0 0 1 " << -end << ' ' << length
         << "Z\"";
    return form.str();
}

std::string outline(const std::string& kind, WordReader& words) {
    if (kind == "limb") return limb(words);
    const double width = words.number("its size");
    const double height = kind == "circle" ? width : words.number("its height");
    std::ostringstream form;
    // A box stands on its place with its middle, while an ellipse has its centre there. The sizes
    // differ too: a box 50 wide measures 50, a circle of 50 measures 100 across.
    if (kind == "box")
        form << "<rect x=\"" << -width / 2 << "\" y=\"" << -height << "\" width=\"" << width
             << "\" height=\"" << height << '"';
    else
        form << "<ellipse rx=\"" << width << "\" ry=\"" << height << '"';
    return form.str();
}

// "only 1 4" keeps these shapes of a subject, "without 2" all others.
void choose(WordReader& words, bool only, std::vector<bool>& kept) {
    // Starting from nothing also drops what earlier words chose: "without 2 only 1 2" keeps shape
    // 2 after all.
    if (only) kept.assign(kept.size(), false);
    do {
        const double number = words.number("the numbers of the subject's shapes");
        if (number < 1 || number > double(kept.size()))
            words.fail("a shape from 1 to " + std::to_string(kept.size()));
        // Recipes count shapes from 1, the vector from 0.
        kept[std::size_t(number) - 1] = only;
    } while (words.atNumber());
}

} // namespace

std::string Pen::draw(const DataNode& line, std::size_t first) const {
    WordReader words(line, first);
    const std::string& kind = words.word("a shape, a subject or a picture");
    if (kind == "text") return text(words);
    if (kind == "line") return this->line(words);
    if (kind == "circle" || kind == "oval" || kind == "box" || kind == "limb" || kind == "path")
        return shape(kind, words, line);

    // The place may be left out, but not before the side of `pixels`: that is a number as well and
    // would be read as X.
    const Point place = words.atNumber() ? words.point() : Point{};
    if (kind.starts_with("emoji/")) return subject(kind.substr(6), place, words);
    if (kind == "group") return finish(words, place, drawAll(line));
    if (kind == "pixels") return finish(words, place, pixels(words, line));
    return finish(words, place, sources.picture(kind, line).svg());
}

std::string Pen::drawAll(const DataNode& lines) const {
    std::string svg;
    for (const DataNode& line : lines.children()) svg += draw(line);
    return svg;
}

std::string Pen::shape(const std::string& kind, WordReader& words, const DataNode& line) const {
    Point place;
    std::string form;
    Paint fill;
    // A path has its colour first and no place, as its coordinates already say where it lies.
    if (kind == "path") {
        fill = paint("fill", words);
        form = "<path d=\"" + words.word("the path") + '"';
    } else {
        place = words.point();
        form = outline(kind, words);
        fill = paint("fill", words);
        if (words.take("round"))
            form += " rx=\"" + std::to_string(words.number("the radius of its corners")) + '"';
    }

    // `form` is still open here because it serves up to three times: filled, as the clip for the
    // lines below, and as the edge. Rounded corners must be in it by now, or clip and edge would
    // keep sharp ones.
    std::string svg = fill.definition + form + fill.attribute + "/>";
    if (const std::string onto = drawAll(line); !onto.empty()) {
        // The id comes from the outline itself, so equal ids in one picture stand for equal clips.
        const std::string id = "within-" + std::to_string(std::hash<std::string>()(form));
        svg += "<clipPath id=\"" + id + "\">" + form + "/></clipPath><g clip-path=\"url(#" + id +
               ")\">" + onto + "</g>";
    }
    // The edge comes after the lines below, so it lies over them and isn't clipped. It names no
    // fill, or it would cover them.
    if (words.take("outline")) {
        const Paint edge = stroke(words);
        svg += edge.definition + form + edge.attribute + "/>";
    }
    return finish(words, place, svg);
}

std::string Pen::line(WordReader& words) const {
    const Paint pen = stroke(words);
    return finish(words, {},
                  pen.definition + "<path d=\"" + words.word("the path") + '"' + pen.attribute +
                      "/>");
}

std::string Pen::text(WordReader& words) const {
    std::string letters = words.word("the text in quotes");
    // The ampersand has to be first; after "<" it would spoil the "&lt;" just written.
    replaceAll(letters, "&", "&amp;");
    replaceAll(letters, "<", "&lt;");
    const Point place = words.point();
    const double size = words.number("the size of the letters");
    const Paint fill = paint("fill", words);
    const std::string font = words.take("font") ? words.word("a font") : "Quicksand";
    std::ostringstream svg;
    svg << fill.definition << "<text text-anchor=\"middle\" font-weight=\""
        << (font == "Quicksand" ? "bold" : "normal") << "\" font-family=\"" << font
        << "\" font-size=\"" << size << '"' << fill.attribute << '>' << letters << "</text>";
    return finish(words, place, svg.str());
}

// A row for each of the lines below; the last stands on the origin.
std::string Pen::pixels(WordReader& words, const DataNode& line) const {
    const double side = words.number("the side of a pixel");
    const std::size_t width = line.children().empty() ? 0 : line.children()[0].word(0).size();
    // Two rows with a side of 10 start at -20 and -10, so the lower edge of the last is at 0.
    double y = -side * line.children().size();
    std::ostringstream svg;
    for (const DataNode& row : line.children()) {
        const std::string& letters = row.word(0);
        if (letters.size() != width) row.fail(std::to_string(width) + " pixels");
        for (std::size_t column = 0; column < width; ++column) {
            if (letters[column] == '.') continue;
            // The point in `2.` makes this a sum of doubles; unsigned numbers would wrap around
            // left of the middle. Three columns start at -1.5, -0.5 and 0.5 sides. Each letter is
            // looked up as a colour name, and crisp edges keep seams from showing between
            // neighbours.
            svg << "<rect shape-rendering=\"crispEdges\" x=\"" << side * (column - width / 2.)
                << "\" y=\"" << y << "\" width=\"" << side << "\" height=\"" << side << "\" fill=\""
                << colour(letters.substr(column, 1), WordReader(row)) << "\"/>";
        }
        y += side;
    }
    return svg.str();
}

// A subject stands on its lower edge, however it is turned.
std::string Pen::subject(const std::string& name, const Point& place, WordReader& words) const {
    // This must come before shapes(), which doesn't check that the subject exists.
    if (!sources.pictureSet.has(name)) words.fail("a subject of the picture set");
    const std::vector<std::string> shapes = sources.pictureSet.shapes(name);
    std::vector<bool> kept(shapes.size(), true);
    double size = PictureSet::usualSize;
    // These words may come in any order and more than once. The first other word ends the loop and
    // is left to finish().
    while (true) {
        if (words.take("only"))
            choose(words, true, kept);
        else if (words.take("without"))
            choose(words, false, kept);
        else if (words.take("size"))
            size = words.number("the subject's size");
        else
            break;
    }
    std::string svg;
    for (std::size_t shape = 0; shape < shapes.size(); ++shape)
        if (kept[shape]) svg += shapes[shape];
    // The usual size of 320 on a sheet of 32 gives a scale of 10.
    const double scale = size / PictureSet::sheet;
    // Turning and scaling come before standing() measures the shapes, so what is lowest afterwards
    // touches the ground. The place comes last, or standing() would undo it.
    svg = finish(words, {}, Placing{.scaleX = scale, .scaleY = scale}.around(svg));
    return Placing{place.x, place.y}.around(standing(svg));
}

// Reads what may follow any shape, and puts the shape in its place.
std::string Pen::finish(WordReader& words, const Point& place, std::string svg) const {
    // Scales multiply and flips cancel each other, while the last turn or alpha counts. Placing
    // has a fixed order of its own, so "flip turn 10" and "turn 10 flip" give the same.
    Placing placing{place.x, place.y};
    while (!words.ended()) {
        if (words.take("scale")) {
            const double scale = words.number("how many times as large");
            placing.scaleX *= scale;
            placing.scaleY *= words.numberOr(scale);
        } else if (words.take("turn")) {
            placing.turn = words.number("degrees");
        } else if (words.take("flip")) {
            placing.scaleX = -placing.scaleX;
        } else if (words.take("alpha")) {
            placing.alpha = words.number("how opaque, from 0 to 1");
        } else if (words.take("dye")) {
            // A dye works on the text drawn so far, so a second one also changes what the first
            // has coloured. It finds colours written with six digits, which is why PictureSet
            // spells them out.
            const std::string old = colour(words.word("the old colour"), words);
            const std::string by = colour(words.word("the new colour"), words);
            // The ids of gradients hold their colours and are renamed with them. Otherwise a dyed
            // gradient would share its id with an undyed one in the same picture.
            for (const std::string before : {"#", "from-", "to-"})
                replaceAll(svg, before + old.substr(1), before + by.substr(1));
        } else {
            words.fail("scale, turn, flip, alpha or dye");
        }
    }
    return placing.around(svg);
}

// "a..b" runs from a above to b below.
Pen::Paint Pen::paint(const std::string& attribute, WordReader& words) const {
    const std::string& word = words.word("a colour");
    const std::size_t dots = word.find("..");
    if (dots == word.npos) return {"", ' ' + attribute + "=\"" + colour(word, words) + '"'};
    const std::string above = colour(word.substr(0, dots), words);
    const std::string below = colour(word.substr(dots + 2), words);
    // "ff8000..ffffff" gets the id "from-ff8000-to-ffffff". Shapes with the same two colours
    // repeat the definition, which does no harm as both are equal.
    const std::string id = "from-" + above.substr(1) + "-to-" + below.substr(1);
    return {"<linearGradient id=\"" + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" + above +
                "\"/><stop offset=\"1\" stop-color=\"" + below + "\"/></linearGradient>",
            ' ' + attribute + "=\"url(#" + id + ")\""};
}

// A line's width and colour.
Pen::Paint Pen::stroke(WordReader& words) const {
    const std::string width = std::to_string(words.number("the line's width"));
    Paint stroke = paint("stroke", words);
    stroke.attribute +=
        " stroke-linecap=\"round\" stroke-linejoin=\"round\" stroke-width=\"" + width + '"';
    return stroke;
}

// As SVG has it, such as "#ff8000".
std::string Pen::colour(const std::string& word, const WordReader& words) const {
    const std::string& code = sources.colour(word);
    // Capitals are refused too, so a colour from a recipe has one spelling and a dye can find it
    // by comparing text.
    if (code.size() != 6 || code.find_first_not_of("0123456789abcdef") != code.npos)
        words.fail("a colour: a name or six hexadecimal digits");
    return '#' + code;
}
