// A Pen draws the lines of a picture's recipe, each as shapes in SVG.
#pragma once

#include "tools/packer/art/Placing.h"
#include "tools/packer/art/Sketch.h"

class Pen {
public:
    explicit Pen(const Sketch::Sources& sources)
        : sources(sources) {}

    // What a line says from the word at `first` on.
    std::string draw(const DataNode& line, std::size_t first = 0) const;

private:
    // A colour as an attribute of a shape; one that runs from above to below is defined before it.
    struct Paint {
        std::string definition, attribute;
    };

    std::string drawAll(const DataNode& lines) const;
    std::string shape(const std::string& kind, WordReader& words, const DataNode& line) const;
    std::string line(WordReader& words) const;
    std::string text(WordReader& words) const;
    std::string pixels(WordReader& words, const DataNode& line) const;
    std::string subject(const std::string& name, const Point& place, WordReader& words) const;
    std::string finish(WordReader& words, const Point& place, std::string svg) const;

    Paint paint(const std::string& attribute, WordReader& words) const;
    Paint stroke(WordReader& words) const;
    std::string colour(const std::string& word, const WordReader& words) const;

    const Sketch::Sources& sources;
};
