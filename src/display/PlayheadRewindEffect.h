// The PlayheadRewindEffect makes the picture look like a worn video tape: two bands of it are torn
// out and put back a little beside their place, whole or split into their colours.
//
// It works on a coarser grid than the picture, which makes the bands soft and cheap to draw.
#pragma once

#include "device/Canvas.h"
#include "stage/Node.h"

#include <array>
#include <random>

class PlayheadRewindEffect : public Node {
public:
    struct Settings {
        double scaleFactor = 1; // grid points for each unit of the picture
        Rect sourceRectangle;   // the part of the picture in which the bands appear
        double bandHeight = 64;
        double bandDistance = 256; // the greatest gap between them
    };

    // Stands beside the source, above it: both have the same parent.
    PlayheadRewindEffect(const NodeRef& source, const Settings& settings, std::mt19937& random);

    // Bands are pulled to the left while the tape runs backwards, else to the right.
    bool backwards = true;

    void tick();  // tears new bands out of the picture as it is drawn next
    void clear(); // makes the picture whole again

    void paint(Painter& painter) const override;

private:
    // One colour of a band, or all of them, and how far it has been pulled.
    struct Plane {
        Colour light;
        int x, y;
    };

    struct Band {
        int top; // below that of the source rectangle
        int x, y;
        int height;
        std::vector<Plane> planes;
    };

    Band tear(int top);
    int chance(int choices);
    int reach(double units) const;
    int pull(double units);
    void capture(std::size_t band, Canvas& canvas) const;

    const std::weak_ptr<Node> source;
    const double scale;
    const Rect area; // on the grid
    const int bandHeight, bandDistance;
    std::mt19937& random;

    const int rim; // of bare tape around what is captured
    const NodeRef rims;

    std::vector<Band> bands;
    mutable std::unique_ptr<Texture> strip; // of the picture, as it is where a band goes
    mutable std::array<std::unique_ptr<Texture>, 2> torn; // what the bands show
    mutable std::size_t captured = 0; // how many of them have been drawn since the last tick
};
