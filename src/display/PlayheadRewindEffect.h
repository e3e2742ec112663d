// The PlayheadRewindEffect makes the picture look like a worn video tape: two bands of it are torn
// out and put back a little beside their place, whole or split into their colours.
//
// It works on a coarser grid than the picture, which makes the bands soft and cheap to draw.
#pragma once

#include "device/Canvas.h"
#include "stage/Node.h"

#include <array>
#include <optional>
#include <random>

class PlayheadRewindEffect : public Node {
public:
    // Stands beside the source, above it: both have the same parent. The grid has `scaleFactor`
    // points for each unit of the picture. The bands appear in the rectangle, or all over the
    // source, with no greater gap between them than `bandDistance`.
    explicit PlayheadRewindEffect(const NodeRef& source, double scaleFactor = 1,
                                  std::optional<Rect> sourceRectangle = {}, double bandHeight = 64,
                                  double bandDistance = 256,
                                  std::uint32_t seed = std::random_device()());

    std::weak_ptr<Node> source;
    bool modeFF = true; // the tape runs backwards, which pulls the bands to the left

    // On the grid: a band's height, its half and its quarter, and the greatest gap.
    int band_h = 0, band_h_2 = 0, band_h_4 = 0, band_d;

    Rect sourceRectangle() const { return covered; }
    void setSourceRectangle(Rect sourceRectangle);
    double bandHeight() const { return heightOfBand; }
    void setBandHeight(double bandHeight);

    void prepare();   // has the next drawing make what the bands are drawn on
    void addBands();  // from now on they are shown
    void tick();      // tears new ones out of the picture as it is drawn next
    void hideBands(); // until the next tick
    void clear();     // until they are added again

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

    void startAfresh();
    Band tear(int top);
    int chance(int choices);
    int reach(double units) const;
    int pull(double units);
    void makeTextures(Canvas& canvas) const;
    void capture(std::size_t band, Canvas& canvas) const;

    const double scaleFactor;
    Rect covered; // by the bands, in the units of the picture
    Rect area;    // the same on the grid
    double heightOfBand = 0;
    std::mt19937 random;

    const int rim; // of bare tape around what is captured
    const NodeRef rims = std::make_shared<Node>();

    bool prepared = false, added = false;
    std::vector<Band> bands;
    mutable std::unique_ptr<Texture> strip; // of the picture, as it is where a band goes
    mutable std::array<std::unique_ptr<Texture>, 2> torn; // what the bands show
    mutable std::size_t captured = 0; // how many of them have been drawn since the last tick
};
