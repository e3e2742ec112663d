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

    // Draws the node and all that it holds; `view` leads from its parent's units to pixels.
    void draw(const Node& node, const Matrix& view);

    // Adds an image to the picture, placed and coloured as the node that is being drawn.
    void show(const Image& image);

private:
    void visit(const Node& node);
    void flush();

    Canvas& canvas;
    Matrix place;
    double alpha = 1, brightness = 1;
    const Texture* texture = nullptr;
    std::vector<Vertex> corners;
    std::vector<int> indices;
};
