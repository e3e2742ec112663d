/*
 * Does the arithmetic by which nodes are placed, measured and seen in depth. Transforms are
 * multiplied from the outside in, so that a chain of parents becomes a single matrix, and a
 * perspective gives a matrix of the same kind. Rectangles are carried through by their corners.
 */
#include "stage/Geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

// The right and bottom edges don't belong to it, so of two rectangles side by side only one has
// the point on their border.
bool Rect::contains(Point point) const {
    return point.x >= x && point.x < right() && point.y >= y && point.y < bottom();
}

Rect Rect::unite(const Rect& other) const {
    // Without this, an empty rectangle at 0, 0 would stretch the result to the origin.
    if (empty()) return other;
    if (other.empty()) return *this;
    const double left = std::min(x, other.x), top = std::min(y, other.y);
    return {left, top, std::max(right(), other.right()) - left,
            std::max(bottom(), other.bottom()) - top};
}

Matrix Matrix::placing(double x, double y, double scaleX, double scaleY, double degrees) {
    if (degrees == 0) return {scaleX, 0, 0, scaleY, x, y};
    const double angle = degrees * std::numbers::pi / 180;
    const double cosine = std::cos(angle), sine = std::sin(angle);
    return {cosine * scaleX, sine * scaleX, -sine * scaleY, cosine * scaleY, x, y};
}

Point Matrix::operator*(Point point) const {
    return {a * point.x + c * point.y + x, b * point.x + d * point.y + y};
}

Matrix Matrix::operator*(const Matrix& inner) const {
    const Point origin = *this * Point{inner.x, inner.y};
    return {a * inner.a + c * inner.b,
            b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,
            b * inner.c + d * inner.d,
            origin.x,
            origin.y};
}

// Turning can make any corner the outermost, so all four are moved. A rectangle of 10 by 20 at the
// origin, turned by 90 degrees, reaches from -20 to 0 across and from 0 to 10 down.
Rect Matrix::around(const Rect& rect) const {
    const Point corners[] = {*this * Point{rect.x, rect.y}, *this * Point{rect.right(), rect.y},
                             *this * Point{rect.x, rect.bottom()},
                             *this * Point{rect.right(), rect.bottom()}};
    const auto [left, right] =
        std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [top, bottom] =
        std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, top, right - left, bottom - top};
}

Matrix Matrix::inverse() const {
    const double determinant = a * d - b * c;
    // A scale of 0 flattens everything, and no inverse can undo that.
    if (determinant == 0) return {0, 0, 0, 0, 0, 0};
    Matrix back{d / determinant, -b / determinant, -c / determinant, a / determinant, 0, 0};
    // The way back must also undo the move, in the units of the inside: for a scale of 2 and a
    // move of 10, back.x is -5, and 10 leads to 0.
    const Point origin = back * Point{x, y};
    back.x = -origin.x;
    back.y = -origin.y;
    return back;
}

Matrix Perspective::project(double depth) const {
    // The distance from the eye at which the picture fills the field of view. A width of 1000 seen
    // at 90 degrees gives 500, and a plane 500 behind the picture is then drawn at half its size.
    const double eye = width / 2 / std::tan(fieldOfView / 2 * std::numbers::pi / 180);
    const double scale =
        eye + depth > 0 ? eye / (eye + depth) : 0; // nothing behind the eye is seen
    // The offsets keep the centre where it is while all else draws in towards it.
    return {scale, 0, 0, scale, centre.x * (1 - scale), centre.y * (1 - scale)};
}
