/*
 * Renders SVG with librsvg and Cairo. open() wraps the shapes in a page; inkOf() asks that page
 * how far they reach, while print() and printTile() choose a size in pixels and leave the rest to
 * draw(). There the page is rendered, take() converts the pixels for textures and bleed() colours
 * the transparent ones at the edges. Errors of librsvg end as a DataError through fail().
 */
#include "tools/packer/art/Print.h"

#include "data/DataError.h"

#include <algorithm>
#include <cairo.h>
#include <cmath>
#include <cstring>
#include <librsvg/rsvg.h>
#include <sstream>

namespace {

// Each kind of object goes back to its library by its own call. Held picks the right one by type,
// also when an exception is thrown.
struct Letter {
    void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
    void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
    void operator()(cairo_t* pen) const { cairo_destroy(pen); }
};
template <class Thing>
using Held = std::unique_ptr<Thing, Letter>;

[[noreturn]] void fail(GError* error) {
    // The message belongs to the error, so it is copied before the error is freed.
    const std::string why = error ? error->message : "no reason was given";
    if (error) g_error_free(error);
    throw DataError("a picture can't be drawn: " + why);
}

// The shapes on a page that shows the given part of them.
Held<RsvgHandle> open(const std::string& svg, const Rect& part) {
    std::ostringstream page;
    // Without preserveAspectRatio a part whose size was rounded to whole pixels would get empty
    // strips at its sides. The group is there for inkOf(), which asks for "#all", and its fill of
    // none replaces SVG's black for shapes that name no fill.
    page
        << "<svg xmlns=\"http://www.w3.org/2000/svg\" xmlns:xlink=\"http://www.w3.org/1999/xlink\" "
        << "preserveAspectRatio=\"none\" viewBox=\"" << part.x << ' ' << part.y << ' ' << part.width
        << ' ' << part.height << "\"><g id=\"all\" fill=\"none\">" << svg << "</g></svg>";
    const std::string text = page.str();
    GError* error = nullptr;
    Held<RsvgHandle> handle(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(text.data()),
                                                      text.size(), &error));
    if (!handle) fail(error);
    return handle;
}

struct Pixels {
    int width, height;
    std::vector<std::uint8_t> rgba;

    std::uint8_t* at(int x, int y) { return &rgba[4 * (std::size_t(y) * width + x)]; }
};

// Cairo keeps its colours multiplied by their opacity, blue first; textures want neither.
Pixels take(cairo_surface_t& surface) {
    cairo_surface_flush(&surface);
    Pixels pixels{
        cairo_image_surface_get_width(&surface), cairo_image_surface_get_height(&surface), {}};
    pixels.rgba.resize(std::size_t(pixels.width) * pixels.height * 4);
    for (int y = 0; y < pixels.height; ++y) {
        // A row may be longer in memory than its pixels, so the stride leads to the next one.
        const std::uint8_t* row = cairo_image_surface_get_data(&surface) +
                                  std::ptrdiff_t(y) * cairo_image_surface_get_stride(&surface);
        for (int x = 0; x < pixels.width; ++x) {
            std::uint32_t packed;
            std::memcpy(&packed, row + 4 * x, 4);
            const std::uint32_t alpha = packed >> 24;
            if (alpha == 0) continue;
            std::uint8_t* pixel = pixels.at(x, y);
            for (int channel = 0; channel < 3; ++channel) {
                // The shifts are 16, 8 and 0, which gives red, green and blue.
                const std::uint32_t value = packed >> (16 - 8 * channel) & 0xff;
                // Half of alpha is added to round to the nearest: a value of 64 at alpha 128
                // becomes 16384 / 128 = 128.
                pixel[channel] = std::min(255u, (value * 255 + alpha / 2) / alpha);
            }
            pixel[3] = alpha;
        }
    }
    return pixels;
}

// Gives the transparent pixels along an edge the colour of their neighbours. Without it the edge
// would darken wherever a pixel of the screen lies between two of the image.
void bleed(Pixels& pixels) {
    const Pixels before = pixels;
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            std::uint8_t* pixel = pixels.at(x, y);
            // Opacity stays 0, so the pixel itself remains invisible, and the colour gets no
            // further than one pixel from the shape.
            if (pixel[3] != 0) continue;
            int sum[3] = {}, count = 0;
            for (int v = std::max(0, y - 1); v <= std::min(pixels.height - 1, y + 1); ++v) {
                for (int u = std::max(0, x - 1); u <= std::min(pixels.width - 1, x + 1); ++u) {
                    const std::uint8_t* near = const_cast<Pixels&>(before).at(u, v);
                    if (near[3] == 0) continue;
                    for (int channel = 0; channel < 3; ++channel) sum[channel] += near[channel];
                    ++count;
                }
            }
            // Without a visible neighbour there is nothing to divide by, and the pixel stays as it
            // is.
            for (int channel = 0; count && channel < 3; ++channel)
                pixel[channel] = sum[channel] / count;
        }
    }
}

std::shared_ptr<const Image> draw(const std::string& svg, int width, int height,
                                  const Rect& place) {
    const Held<cairo_surface_t> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
    const Held<cairo_t> pen(cairo_create(surface.get()));
    const RsvgRectangle whole{0, 0, double(width), double(height)};
    GError* error = nullptr;
    if (!rsvg_handle_render_document(open(svg, place).get(), pen.get(), &whole, &error))
        fail(error);

    Pixels pixels = take(*surface);
    bleed(pixels);
    return std::make_shared<Image>(width, height, Bytes(std::move(pixels.rgba)), place);
}

} // namespace

Rect inkOf(const std::string& svg) {
    // Page and viewport are the same square of 1 by 1, so nothing is scaled and the answer is in
    // the units of the shapes. They may reach far beyond that square.
    const Held<RsvgHandle> page = open(svg, {0, 0, 1, 1});
    const RsvgRectangle unit{0, 0, 1, 1};
    // `ink` includes the width of strokes. The call fills in `logical` as well, which isn't needed
    // here.
    RsvgRectangle ink, logical;
    GError* error = nullptr;
    if (!rsvg_handle_get_geometry_for_layer(page.get(), "#all", &unit, &ink, &logical, &error))
        fail(error);
    return {ink.x, ink.y, ink.width, ink.height};
}

std::shared_ptr<const Image> print(const std::string& svg, const Rect& ink) {
    // The pixels lie on one grid for all pictures, so that the same shape always looks the same.
    const double left = std::floor(ink.x * printScale) - 1;
    // Each side is rounded outwards and gets one more pixel, which leaves bleed() a transparent
    // border. At a printScale of 1, ink from 2.3 to 7.6 gives pixels from 1 to 9, so a width of 8.
    // The image's place is this larger rectangle, not the ink.
    const double top = std::floor(ink.y * printScale) - 1;
    const int width = int(std::ceil(ink.right() * printScale) + 1 - left);
    const int height = int(std::ceil(ink.bottom() * printScale) + 1 - top);
    return draw(svg, width, height,
                {left / printScale, top / printScale, width / printScale, height / printScale});
}

std::shared_ptr<const Image> printTile(const std::string& svg, const Rect& tile) {
    // A tile keeps its exact place and gets no border, so the image ends where the tile does. Only
    // the number of pixels is rounded, with at least one each way: at a printScale of 1, a width
    // of 10.4 is squeezed into 10 pixels.
    const int width = std::max(1, int(std::lround(tile.width * printScale)));
    const int height = std::max(1, int(std::lround(tile.height * printScale)));
    return draw(svg, width, height, tile);
}
