// A Picture is a node that shows an image.
#pragma once

#include "stage/Image.h"
#include "stage/Node.h"

class Picture : public Node {
public:
    explicit Picture(std::shared_ptr<const Image> image);

    void paint(Painter& painter) const override;
    Rect ownBounds() const override { return image->place(); }

private:
    std::shared_ptr<const Image> image;
};
