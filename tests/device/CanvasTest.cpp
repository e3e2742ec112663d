/*
 * Draws quads on an OffscreenCanvas and compares the pixels read back with colours worked out by
 * hand. A test makes its textures through the canvas, draws two triangles for each picture with
 * the shared index list, and reads the pixels after the last drawing. Most pixels are compared
 * with a small tolerance, as blending rounds. The last test draws nothing and looks at a texture
 * whose canvas has gone.
 */
#include "device/OffscreenCanvas.h"

#include <gtest/gtest.h>

#include <array>

namespace {

// The two triangles share the corners 0 and 2, so the diagonal between them belongs to both.
constexpr std::array quad{0, 1, 2, 0, 2, 3};

// The corners go round from the one at x, y, each with its place in the texture from 0 to 1. A
// negative width puts the texture's left side on the right: from x = 1280 with width -1280, the
// texture's left edge lies at 1280 and its right edge at 0.
std::array<Vertex, 4> rectangle(float x, float y, float width, float height, Colour colour = {}) {
    return {{{x, y, colour, 0, 0},
             {x + width, y, colour, 1, 0},
             {x + width, y + height, colour, 1, 1},
             {x, y + height, colour, 0, 1}}};
}

Bytes plain(int width, int height, Colour colour) {
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < width * height; ++i)
        pixels.insert(pixels.end(), {colour.red, colour.green, colour.blue, colour.alpha});
    return Bytes(std::move(pixels));
}

// Alpha isn't compared. The tolerance of 2 takes up rounding: 128 of 255 is a little more than a
// half, so 200 becomes 100.4 where a case says 100.
void expectPixel(const Bytes& pixels, int width, int x, int y, Colour colour) {
    const std::uint8_t* at = pixels.data() + 4 * (y * width + x);
    const std::array<int, 3> got{at[0], at[1], at[2]};
    const std::array<int, 3> wanted{colour.red, colour.green, colour.blue};
    for (int i = 0; i < 3; ++i)
        EXPECT_NEAR(got[i], wanted[i], 2) << "channel " << i << " at " << x << ", " << y;
}

} // namespace

// The software renderer goes separate ways for upright rectangles and for all other triangles, so
// each case is drawn in both manners.
TEST(Canvas, BlendsAlikeUprightAndTurned) {
    // The corner's colour multiplies the texture's. Over with alpha 128 halves both sides: 200,
    // 100, 50 on 0, 0, 100 gives 100, 50, 25 + 50 = 75. Add keeps the whole ground: with alpha 128
    // the red is 100 + 10 = 110. An empty corner colour is opaque white and changes nothing.
    struct Case {
        Blend blend;
        Colour texture, corner, ground, result;
    };
    const Case cases[] = {
        {Blend::Over, {200, 100, 50, 255}, {}, {10, 20, 30, 255}, {200, 100, 50}},
        {Blend::Over, {200, 100, 50, 128}, {}, {0, 0, 100, 255}, {100, 50, 75}},
        {Blend::Over, {200, 100, 50, 255}, {255, 255, 255, 128}, {0, 0, 100, 255}, {100, 50, 75}},
        {Blend::Over, {200, 100, 50, 255}, {128, 128, 128, 255}, {9, 9, 9, 255}, {100, 50, 25}},
        {Blend::Add, {200, 100, 50, 255}, {255, 0, 0, 255}, {10, 20, 30, 255}, {210, 20, 30}},
        {Blend::Add, {200, 100, 50, 255}, {255, 255, 255, 128}, {10, 20, 30, 255}, {110, 70, 55}},
        {Blend::Replace, {200, 100, 50, 255}, {}, {10, 20, 30, 255}, {200, 100, 50}},
    };
    for (const Case& one : cases) {
        // Names the case by its index in the table when a check fails.
        SCOPED_TRACE(&one - cases);
        OffscreenCanvas offscreen(40, 20);
        Canvas& canvas = offscreen.canvas();
        canvas.clear(one.ground);
        const auto texture = canvas.texture(4, 4, plain(4, 4, one.texture));

        canvas.triangles(texture.get(), rectangle(2, 2, 16, 16, one.corner), quad, one.blend);
        auto turned = rectangle(22, 2, 16, 16, one.corner);
        // One corner goes down and the opposite one up, so the sides slope and it's no upright
        // rectangle any more. At x = 30 it still reaches from about y = 3 to 17, which keeps the
        // pixel looked at well inside.
        turned[0].y += 2;
        turned[2].y -= 2;
        canvas.triangles(texture.get(), turned, quad, one.blend);

        const Bytes pixels = offscreen.pixels();
        // Both pixels lie on the diagonal where the two triangles meet, so a pixel blended twice
        // there would show in the half transparent and the adding cases.
        expectPixel(pixels, 40, 10, 10, one.result);
        expectPixel(pixels, 40, 30, 10, one.result);
        expectPixel(pixels, 40, 0, 10, one.ground);
    }
}

TEST(Canvas, DrawsOnATargetAndThenTheTarget) {
    OffscreenCanvas offscreen(20, 10);
    Canvas& canvas = offscreen.canvas();
    const auto target = canvas.target(10, 10);
    canvas.drawOn(target.get());
    canvas.clear({0, 0, 80, 255});
    // Without a texture the corners' colour is drawn as it is. It fills the left half of the
    // target and leaves the right half blue.
    canvas.triangles(nullptr, rectangle(0, 0, 5, 10, {200, 0, 0, 255}), quad);

    // A null target leads back to the canvas itself; without this the target would be drawn on
    // itself.
    canvas.drawOn(nullptr);
    canvas.triangles(target.get(), rectangle(10, 0, 10, 10), quad);
    const Bytes pixels = offscreen.pixels();
    // Column 5 was red on the target, so black here proves that nothing drawn there reached the
    // canvas. Columns 12 and 17 show the target's columns 2 and 7.
    expectPixel(pixels, 20, 5, 5, {0, 0, 0});
    expectPixel(pixels, 20, 12, 5, {200, 0, 0});
    expectPixel(pixels, 20, 17, 5, {0, 0, 80});
}

// The software renderer would read beside a large texture, or leave gaps where it was cut.
TEST(Canvas, DrawsAPictureOfTheWholeScreenTurnedAndMirrored) {
    constexpr int width = 1280, height = 720;
    std::vector<std::uint8_t> halves;
    // Red is the same everywhere, so a pixel with another red is a gap or was read from beside the
    // texture. Green tells the left half from the right.
    for (int i = 0; i < width * height; ++i)
        halves.insert(halves.end(), {200, std::uint8_t(i % width < width / 2 ? 0 : 100), 50, 255});
    const Bytes picture(std::move(halves));
    const auto upright = rectangle(0, 0, width, height);
    // The corners lie outside the screen and the sides slope, yet the picture still covers each
    // pixel: its upper side runs from y = -20 to -40 and its lower one from 760 to 740.
    const auto turned = [&] {
        std::array<Vertex, 4> corners = upright;
        corners[0].x = corners[3].x = -30;
        corners[0].y = -20;
        corners[1].x = corners[2].x = width + 30;
        corners[1].y = -40;
        corners[2].y = height + 20;
        corners[3].y = height + 40;
        return corners;
    }();
    const auto mirrored = rectangle(width, 0, -width, height);

    for (const auto& corners : {upright, turned, mirrored}) {
        OffscreenCanvas offscreen(width, height);
        const auto texture = offscreen.canvas().texture(width, height, picture);
        offscreen.canvas().triangles(texture.get(), corners, quad);
        const Bytes pixels = offscreen.pixels();
        // A mirrored picture has its first corner on the right, so its green half is on the left.
        const int left = corners[0].x < corners[1].x ? 0 : 100;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x)
                ASSERT_EQ(pixels.data()[4 * (y * width + x)], 200) << x << ", " << y;
            expectPixel(pixels, width, 100, y, {200, std::uint8_t(left), 50});
            expectPixel(pixels, width, width - 100, y, {200, std::uint8_t(100 - left), 50});
        }
    }
}

// The sides lie between the pixels; each pixel belongs to the picture that covers its middle.
TEST(Canvas, LeavesNoGapBetweenPicturesThatTouch) {
    for (const bool mirrored : {false, true}) {
        OffscreenCanvas offscreen(12, 6);
        const auto white = offscreen.canvas().texture(2, 2, plain(2, 2, {}));
        // Pixel 3 has its middle at 3.5 and belongs to the first picture, pixel 7 with 7.5 to the
        // third. The outer sides still take in the middles of the first and last pixels, 0.5 and
        // 11.5 across, 0.5 and 5.5 down.
        for (const auto& [from, to] : {std::pair{-1.4f, 3.7f}, {3.7f, 7.4f}, {7.4f, 11.6f}}) {
            // Covers the same area from the other side, so the rule for the middles must hold for
            // a negative width too.
            const auto corners = mirrored ? rectangle(to, 0.3f, from - to, 5.6f)
                                          : rectangle(from, 0.3f, to - from, 5.6f);
            offscreen.canvas().triangles(white.get(), corners, quad);
        }
        const Bytes pixels = offscreen.pixels();
        for (int y = 0; y < 6; ++y)
            for (int x = 0; x < 12; ++x) expectPixel(pixels, 12, x, y, {});
    }
}

// The texture is declared first and so destroyed last, after both canvases. Letting go of it must
// work without them.
TEST(Canvas, ATextureMayOutliveIt) {
    std::unique_ptr<Texture> texture;
    // It exists beside the inner one, so the two can't have the same address and be taken for each
    // other.
    OffscreenCanvas other(4, 4);
    {
        OffscreenCanvas offscreen(4, 4);
        texture = offscreen.canvas().texture(4, 4, plain(4, 4, {}));
        EXPECT_TRUE(texture->belongsTo(offscreen.canvas()));
    }
    EXPECT_FALSE(texture->belongsTo(other.canvas()));
}
