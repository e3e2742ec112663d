// The TriangleCutter halves triangles until none of their sides is longer than it may be.
//
// The software renderer needs that: it counts in 32 bits, and where a large texture covers a large
// slanting triangle, it would read beside the texture. Upright rectangles it copies another way,
// and much faster, so they stay whole.
#pragma once

#include "device/Canvas.h"

#include <vector>

class TriangleCutter {
public:
    TriangleCutter(std::vector<Vertex> corners, std::span<const int> indices, double longest);

    const std::vector<Vertex>& corners() const { return points; }
    const std::vector<int>& indices() const { return triangles; }

private:
    bool startsWithRectangle(std::span<const int> indices) const;
    void add(int a, int b, int c);

    std::vector<Vertex> points;
    std::vector<int> triangles;
    const double longest;
};
