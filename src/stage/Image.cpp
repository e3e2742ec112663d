/*
 * Keeps the pixels of a picture and makes their texture when it is first asked for. Another canvas
 * gets a new texture, which replaces the old one.
 */
#include "stage/Image.h"

Image::Image(int width, int height, Bytes pixels, Rect place)
    : columns(width)
    , rows(height)
    , content(std::move(pixels))
    , where(place) {}

std::shared_ptr<const Image> Image::plain(Colour colour, Rect place) {
    Bytes pixel({colour.red, colour.green, colour.blue, colour.alpha});
    return std::make_shared<Image>(1, 1, std::move(pixel), place);
}

const Texture& Image::texture(Canvas& canvas) const {
    if (!drawn || !drawn->belongsTo(canvas)) drawn = canvas.texture(columns, rows, content);
    return *drawn;
}
