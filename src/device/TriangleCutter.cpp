#include "device/TriangleCutter.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

// Pixels. Of a picture that is blown up so much, nobody could make out anything.
constexpr double beyondSense = 1e5;

double distance(const Vertex& a, const Vertex& b) {
    return std::hypot(a.x - b.x, a.y - b.y);
}

Vertex between(const Vertex& a, const Vertex& b) {
    const Colour &one = a.colour, &other = b.colour;
    return {std::midpoint(a.x, b.x),
            std::midpoint(a.y, b.y),
            {std::midpoint(one.red, other.red), std::midpoint(one.green, other.green),
             std::midpoint(one.blue, other.blue), std::midpoint(one.alpha, other.alpha)},
            std::midpoint(a.u, b.u),
            std::midpoint(a.v, b.v)};
}

// Whether a side is level and its texture runs along with it, neither turned nor mirrored, in one
// colour.
bool upright(const Vertex& a, const Vertex& b) {
    const bool across = a.y == b.y && a.v == b.v && (a.x < b.x) == (a.u < b.u);
    const bool down = a.x == b.x && a.u == b.u && (a.y < b.y) == (a.v < b.v);
    return a.colour == b.colour && (across || down);
}

} // namespace

TriangleCutter::TriangleCutter(std::vector<Vertex> corners, std::span<const int> indices,
                               double longest)
    : points(std::move(corners))
    , longest(longest) {
    while (indices.size() >= 3) {
        const std::size_t taken = startsWithRectangle(indices) ? 6 : 3;
        if (taken == 6)
            triangles.insert(triangles.end(), indices.begin(), indices.begin() + 6);
        else
            add(indices[0], indices[1], indices[2]);
        indices = indices.subspan(taken);
    }
}

bool TriangleCutter::startsWithRectangle(std::span<const int> indices) const {
    if (indices.size() < 6 || indices[3] != indices[0] || indices[4] != indices[2]) return false;
    const Vertex &a = points[indices[0]], &b = points[indices[1]], &c = points[indices[2]],
                 &d = points[indices[5]];
    return upright(a, b) && upright(b, c) && upright(c, d) && upright(d, a);
}

// Whether and where a side is cut depends on nothing but the side, so that no gap opens between
// triangles that share it.
void TriangleCutter::add(int a, int b, int c) {
    const double ab = distance(points[a], points[b]), bc = distance(points[b], points[c]),
                 ca = distance(points[c], points[a]);
    if (!(ab + bc + ca < beyondSense)) return;
    if (std::max({ab, bc, ca}) <= longest) {
        triangles.insert(triangles.end(), {a, b, c});
        return;
    }
    if (ab < std::max(bc, ca)) return add(b, c, a);
    const int middle = points.size();
    points.push_back(between(points[a], points[b]));
    add(a, middle, c);
    add(middle, b, c);
}
