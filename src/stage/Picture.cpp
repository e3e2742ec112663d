/*
 * Shows an image by handing it to the painter, which applies the node's place and light.
 */
#include "stage/Picture.h"

#include "stage/Painter.h"

Picture::Picture(std::shared_ptr<const Image> image)
    : image(std::move(image)) {}

void Picture::paint(Painter& painter) const {
    painter.show(*image);
}
