// Points, rectangles and the transforms that place one thing inside another.
#pragma once

#include <cmath>

// The nearest whole number; from halfway between two, the higher one.
inline int nearest(double value) {
    return static_cast<int>(std::floor(value + 0.5));
}

struct Point {
    double x = 0, y = 0;
};

struct Rect {
    double x = 0, y = 0, width = 0, height = 0;

    double right() const { return x + width; }
    double bottom() const { return y + height; }
    bool empty() const { return width <= 0 || height <= 0; }
    bool contains(Point point) const;

    // The smallest rectangle around both; an empty one counts for nothing.
    Rect unite(const Rect& other) const;
};

// An affine transform: x' = a x + c y + x0, y' = b x + d y + y0.
struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    // Scales, then turns clockwise by degrees, then moves.
    static Matrix placing(double x, double y, double scaleX, double scaleY, double degrees);

    Point operator*(Point point) const;
    Matrix operator*(const Matrix& inner) const; // first the inner transform, then this one
    Rect around(const Rect& rect) const;         // the upright rectangle around the moved one
    Matrix inverse() const;                      // all zero when nothing leads back
};

// How depth is seen: the farther away a thing is, the smaller it is, and the nearer to the centre.
struct Perspective {
    double fieldOfView; // degrees, from side to side of
    double width;       // a picture as wide as this
    Point centre;

    // From a plane that lies so far behind the picture to the picture.
    Matrix project(double depth) const;
};
