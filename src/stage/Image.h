// An Image is a drawn picture with its place: the pixels of it and the rectangle that they cover
// around the picture's own origin.
#pragma once

#include "data/Bytes.h"
#include "device/Canvas.h"
#include "stage/Geometry.h"

#include <memory>

class Image {
public:
    // Four bytes a pixel: red, green, blue and alpha, not premultiplied.
    Image(int width, int height, Bytes pixels, Rect place);

    // One colour all over the rectangle.
    static std::shared_ptr<const Image> plain(Colour colour, Rect place);

    const Rect& place() const { return where; }
    int width() const { return columns; }
    int height() const { return rows; }
    const Bytes& pixels() const { return content; }

    // The texture, made at the first drawing.
    const Texture& texture(Canvas& canvas) const;

private:
    int columns, rows;
    Bytes content;
    Rect where;
    mutable std::unique_ptr<Texture> drawn;
};
