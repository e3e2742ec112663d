#include "tools/packer/art/Sketch.h"

#include "tools/packer/art/Print.h"

#include <functional>
#include <sstream>

namespace {

using Sources = Sketch::Sources;

// Where a drawn thing goes, and how.
struct Placing {
    double x = 0, y = 0;
    double scaleX = 1, scaleY = 1;
    double turn = 0;
    double alpha = 1;

    std::string around(const std::string& svg) const {
        std::ostringstream group;
        group << "<g transform=\"translate(" << x << ' ' << y << ')';
        if (turn != 0) group << " rotate(" << turn << ')';
        if (scaleX != 1 || scaleY != 1) group << " scale(" << scaleX << ' ' << scaleY << ')';
        group << '"';
        if (alpha != 1) group << " opacity=\"" << alpha << '"';
        group << '>' << svg << "</g>";
        return group.str();
    }
};

void replaceAll(std::string& text, const std::string& old, const std::string& by) {
    for (std::size_t at = text.find(old); at != text.npos; at = text.find(old, at + by.size()))
        text.replace(at, old.size(), by);
}

// The same shapes, moved so that they stand on the origin with their middle.
std::string standing(const std::string& svg) {
    const Rect ink = inkOf(svg);
    return Placing{.x = -ink.x - ink.width / 2, .y = -ink.bottom()}.around(svg);
}

// What a subject's sheet measures unless a recipe says otherwise.
constexpr double usualSize = 320;

class Pen {
public:
    explicit Pen(const Sources& sources)
        : sources(sources) {}

    std::string all(const DataNode& lines) const {
        std::string svg;
        for (const DataNode& line : lines.children()) svg += one(line, 0);
        return svg;
    }

    std::string one(const DataNode& line, std::size_t first) const {
        Phrase phrase(line, first);
        const std::string& kind = phrase.word("a shape, a subject or a picture");
        if (kind == "text") return text(phrase);
        if (kind == "line") return this->line(phrase);
        if (kind == "circle" || kind == "oval" || kind == "box" || kind == "limb" || kind == "path")
            return shape(kind, phrase, line);

        Placing placing;
        placing.x = phrase.numberOr(0);
        placing.y = phrase.numberOr(0);
        if (kind.starts_with("emoji/")) {
            Placing turned;
            std::string svg = subject(kind.substr(6), phrase);
            options(phrase, turned, svg);
            return placing.around(standing(turned.around(svg)));
        }
        std::string svg = kind == "group"    ? all(line)
                          : kind == "pixels" ? pixels(phrase, line)
                                             : sources.picture(kind, line).svg();
        options(phrase, placing, svg);
        return placing.around(svg);
    }

private:
    // A colour as SVG has it; for one that changes from top to bottom, `definitions` tells how.
    std::string colour(Phrase& phrase, std::string& definitions) const {
        const std::string& word = phrase.word("a colour");
        const std::size_t dots = word.find("..");
        if (dots == word.npos) return plain(word, phrase);
        const std::string above = plain(word.substr(0, dots), phrase);
        const std::string below = plain(word.substr(dots + 2), phrase);
        const std::string id = "from-" + above.substr(1) + "-to-" + below.substr(1);
        definitions += "<linearGradient id=\"" + id + "\" x2=\"0\" y2=\"1\"><stop stop-color=\"" +
                       above + "\"/><stop offset=\"1\" stop-color=\"" + below +
                       "\"/></linearGradient>";
        return "url(#" + id + ")";
    }

    std::string plain(const std::string& word, const Phrase& phrase) const {
        const std::string& code = sources.colour(word);
        if (code.size() != 6 || code.find_first_not_of("0123456789abcdef") != code.npos)
            phrase.fail("a colour: a name or six hexadecimal digits");
        return '#' + code;
    }

    // The outline of a shape, as an element that still lacks its colour and its end.
    std::string form(const std::string& kind, Phrase& phrase, Placing& placing) const {
        placing.x = phrase.number("how far to the right");
        placing.y = phrase.number("how far down");
        std::ostringstream form;
        if (kind == "limb") {
            const double length = phrase.number("its length"),
                         top = phrase.number("half its width"), end = phrase.numberOr(top);
            form << "<path d=\"M" << -top << " 0A" << top << ' ' << top << " 0 0 1 " << top << " 0L"
                 << end << ' ' << length << 'A' << end << ' ' << end << " 0 0 1 " << -end << ' '
                 << length << "Z\"";
            return form.str();
        }
        const double width = phrase.number("its size");
        const double height = kind == "circle" ? width : phrase.number("its height");
        if (kind == "box")
            form << "<rect x=\"" << -width / 2 << "\" y=\"" << -height << "\" width=\"" << width
                 << "\" height=\"" << height << '"';
        else
            form << "<ellipse rx=\"" << width << "\" ry=\"" << height << '"';
        return form.str();
    }

    std::string shape(const std::string& kind, Phrase& phrase, const DataNode& line) const {
        Placing placing;
        std::string definitions, form, paint;
        if (kind == "path") {
            paint = colour(phrase, definitions);
            form = "<path d=\"" + phrase.word("the path") + '"';
        } else {
            form = this->form(kind, phrase, placing);
            paint = colour(phrase, definitions);
            if (phrase.take("round"))
                form += " rx=\"" + std::to_string(phrase.number("the radius of its corners")) + '"';
        }

        std::string svg = definitions + form + " fill=\"" + paint + "\"/>";
        if (const std::string onto = all(line); !onto.empty()) {
            const std::string id = "within-" + std::to_string(std::hash<std::string>()(form));
            svg += "<clipPath id=\"" + id + "\">" + form + "/></clipPath><g clip-path=\"url(#" +
                   id + ")\">" + onto + "</g>";
        }
        if (phrase.take("outline")) {
            const std::string stroke = this->stroke(phrase, svg);
            svg += form + stroke + "/>";
        }
        options(phrase, placing, svg);
        return placing.around(svg);
    }

    std::string line(Phrase& phrase) const {
        std::string definitions;
        const std::string stroke = this->stroke(phrase, definitions);
        std::string svg =
            definitions + "<path d=\"" + phrase.word("the path") + '"' + stroke + "/>";
        Placing placing;
        options(phrase, placing, svg);
        return placing.around(svg);
    }

    // A pen's width and colour, as attributes.
    std::string stroke(Phrase& phrase, std::string& definitions) const {
        const std::string width = std::to_string(phrase.number("the line's width"));
        return " stroke-linecap=\"round\" stroke-linejoin=\"round\" stroke-width=\"" + width +
               "\" stroke=\"" + colour(phrase, definitions) + '"';
    }

    // A row for each of the lines below; the last stands on the origin.
    std::string pixels(Phrase& phrase, const DataNode& line) const {
        const double side = phrase.number("the side of a pixel");
        const std::size_t width = line.children().empty() ? 0 : line.children()[0].word(0).size();
        double y = -side * line.children().size();
        std::ostringstream svg;
        for (const DataNode& row : line.children()) {
            const std::string& letters = row.word(0);
            if (letters.size() != width) row.fail(std::to_string(width) + " pixels");
            for (std::size_t column = 0; column < width; ++column) {
                if (letters[column] == '.') continue;
                svg << "<rect shape-rendering=\"crispEdges\" x=\"" << side * (column - width / 2.)
                    << "\" y=\"" << y << "\" width=\"" << side << "\" height=\"" << side
                    << "\" fill=\"" << plain(letters.substr(column, 1), Phrase(row)) << "\"/>";
            }
            y += side;
        }
        return svg.str();
    }

    std::string text(Phrase& phrase) const {
        Placing placing;
        std::string letters = phrase.word("the text in quotes");
        replaceAll(letters, "&", "&amp;");
        replaceAll(letters, "<", "&lt;");
        placing.x = phrase.number("how far to the right");
        placing.y = phrase.number("how far down");
        const double size = phrase.number("the size of the letters");
        std::string definitions;
        const std::string fill = colour(phrase, definitions);
        const std::string font = phrase.take("font") ? phrase.word("a font") : "Quicksand";
        std::ostringstream text;
        text << definitions << "<text text-anchor=\"middle\" font-weight=\""
             << (font == "Quicksand" ? "bold" : "normal") << "\" font-family=\"" << font
             << "\" font-size=\"" << size << "\" fill=\"" << fill << "\">" << letters << "</text>";
        std::string svg = text.str();
        options(phrase, placing, svg);
        return placing.around(svg);
    }

    std::string subject(const std::string& name, Phrase& phrase) const {
        if (!sources.pictureSet.has(name)) phrase.fail("a subject of the picture set");
        const std::vector<std::string> shapes = sources.pictureSet.shapes(name);
        const int count = static_cast<int>(shapes.size());
        double size = usualSize;
        std::vector<bool> kept(count, true);
        while (true) {
            const bool only = phrase.take("only");
            if (only || phrase.take("without")) {
                if (only) kept.assign(count, false);
                do {
                    const double number = phrase.number("the numbers of the subject's shapes");
                    if (number < 1 || number > count)
                        phrase.fail("a shape from 1 to " + std::to_string(count));
                    kept[int(number) - 1] = only;
                } while (phrase.atNumber());
            } else if (phrase.take("size")) {
                size = phrase.number("the subject's size");
            } else {
                break;
            }
        }
        std::string svg;
        for (int shape = 0; shape < count; ++shape)
            if (kept[shape]) svg += shapes[shape];
        return Placing{.scaleX = size / PictureSet::sheet, .scaleY = size / PictureSet::sheet}
            .around(svg);
    }

    void options(Phrase& phrase, Placing& placing, std::string& svg) const {
        while (!phrase.ended()) {
            if (phrase.take("scale")) {
                const double scale = phrase.number("how many times as large");
                placing.scaleX *= scale;
                placing.scaleY *= phrase.numberOr(scale);
            } else if (phrase.take("turn")) {
                placing.turn = phrase.number("degrees");
            } else if (phrase.take("flip")) {
                placing.scaleX = -placing.scaleX;
            } else if (phrase.take("alpha")) {
                placing.alpha = phrase.number("how opaque, from 0 to 1");
            } else if (phrase.take("dye")) {
                const std::string old = plain(phrase.word("the old colour"), phrase);
                const std::string by = plain(phrase.word("the new colour"), phrase);
                for (const std::string before : {"#", "from-", "to-"})
                    replaceAll(svg, before + old.substr(1), before + by.substr(1));
            } else {
                phrase.fail("scale, turn, flip, alpha or dye");
            }
        }
    }

    const Sources& sources;
};

} // namespace

Sketch::Sketch(const DataNode& recipe, std::size_t first, const Sources& sources) {
    const Pen pen(sources);
    for (std::size_t word = first; recipe.has(word); ++word)
        if (word == first || recipe.word(word - 1) == ",") shapes += pen.one(recipe, word);
    for (const DataNode& line : recipe.children()) {
        Phrase phrase(line);
        if (phrase.take("mark")) {
            const std::string& name = phrase.word("the mark's name");
            const double x = phrase.number("how far to the right");
            marks[name] = {x, phrase.number("how far down")};
        } else if (phrase.take("tile")) {
            for (double* side : {&tile.x, &tile.y, &tile.width, &tile.height})
                *side = phrase.number("the tile's left, top, width and height");
        } else {
            shapes += pen.one(line, 0);
        }
    }
    if (shapes.empty()) recipe.fail("something to draw");
}

std::string Sketch::placed(const std::string& svg, const Pose& pose) {
    return Placing{pose.x, pose.y, pose.scaleX, pose.scaleY, pose.rotation, pose.alpha}.around(svg);
}

Sketch::Sketch(std::string_view subject, const PictureSet& pictureSet) {
    for (const std::string& shape : pictureSet.shapes(subject)) shapes += shape;
    const double scale = usualSize / PictureSet::sheet;
    shapes = standing(Placing{.scaleX = scale, .scaleY = scale}.around(shapes));
}
