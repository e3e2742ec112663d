// The Painter turns the nodes of the stage into triangles, worked out to the last corner, and hands
// them to the canvas in as few goes as their textures allow.
#pragma once

#include "device/Canvas.h"
#include "stage/Geometry.h"

#include <vector>

class Image;
class Node;

class Painter {
public:
    explicit Painter(Canvas& canvas);
    ~Painter() { flush(); } // nothing that was shown stays behind

    // Draws the node and all that it holds; `view` leads from its parent's units to pixels.
    void draw(const Node& node, const Matrix& view);

    // Adds an image to the picture, placed and coloured as the node that is being drawn.
    void show(const Image& image);

    // Adds a part of a texture, measured from 0 to 1, over a rectangle in the units of that node.
    void show(const Texture& texture, const Rect& part, const Rect& area, Colour light = {},
              Blend blend = Blend::Over);

    Canvas& canvas;

private:
    void visit(const Node& node);
    void flush();

    Matrix place;
    double alpha = 1, brightness = 1;
    const Texture* texture = nullptr;
    Blend blend = Blend::Over;
    std::vector<Vertex> corners;
    std::vector<int> indices;
};
