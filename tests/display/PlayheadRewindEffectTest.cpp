/*
 * Draws a picture that is black on the left and white on the right, with the rewind effect above
 * it, and finds out row by row how the effect has changed it. The stage draws both on an
 * OffscreenCanvas; draw() reads the pixels and notes for each row where black ends and whether
 * there is any colour. The tests move the effect on by tick() and judge these rows.
 */
#include "display/PlayheadRewindEffect.h"

#include "device/OffscreenCanvas.h"
#include "stage/Picture.h"
#include "stage/Stage.h"

#include <gtest/gtest.h>

namespace {

constexpr int width = 200, height = 400;
constexpr int margin = 40; // without bands, at the top and the bottom
constexpr int edge = 100;  // the picture is black to the left of it and white to the right
// Rows are looked at from here to as far from the right side, so what happens at the picture's
// sides doesn't count.
constexpr int firstColumn = 50;

// What a row of the drawn picture looks like around the edge.
struct Row {
    int edge; // the first column that isn't black
    bool coloured;

    // The member hides the constant of the same name, hence the colons. A row pulled ten columns
    // to the left has its edge at 90 and is torn.
    bool torn() const { return edge != ::edge || coloured; }
    bool bare() const { return edge == firstColumn; } // tape without a picture
};

class PlayheadRewindEffectTest : public testing::Test {
protected:
    PlayheadRewindEffectTest() {
        picture->add(std::make_shared<Picture>(Image::plain({0, 0, 0}, {0, 0, edge, height})));
        picture->add(std::make_shared<Picture>(Image::plain({}, {edge, 0, width - edge, height})));
        stage.root().add(picture);
        // Added after the picture, so that it's drawn over it.
        stage.root().add(effect);
        effect->addBands();
    }

    std::vector<Row> draw() {
        stage.draw(offscreen.canvas());
        const Bytes pixels = offscreen.pixels();
        std::vector<Row> rows;
        for (int y = 0; y < height; ++y) {
            // A row that is black throughout keeps width as its edge.
            Row row{width, false};
            for (int x = firstColumn; x < width - firstColumn; ++x) {
                const std::uint8_t* pixel = pixels.data() + 4 * (y * width + x);
                // The picture has only black and white, where the three channels are equal. A
                // difference means that the effect has drawn them apart.
                row.coloured |= pixel[0] != pixel[1] || pixel[1] != pixel[2];
                if (pixel[0] + pixel[1] + pixel[2] > 0) row.edge = std::min(row.edge, x);
            }
            rows.push_back(row);
        }
        return rows;
    }

    Stage stage{width, height};
    OffscreenCanvas offscreen{width, height};
    // Must stay above the effect, which is made with it.
    const NodeRef picture = std::make_shared<Node>();
    const std::shared_ptr<PlayheadRewindEffect> effect = std::make_shared<PlayheadRewindEffect>(
        picture, 0.5, Rect{0, margin, width, height - 2 * margin}, 32, 200, 7);
};

} // namespace

TEST_F(PlayheadRewindEffectTest, TearsBandsAsideWholeOrInTheirColours) {
    for (const bool backwards : {true, false}) {
        SCOPED_TRACE(backwards);
        effect->modeFF = backwards;
        int whole = 0, split = 0, pulled = 0;
        for (int i = 0; i < 40; ++i) {
            effect->tick();
            const auto rows = draw();
            int torn = 0;
            for (int y = 0; y < height; ++y) {
                if (!rows[y].torn()) continue;
                EXPECT_GE(y, margin);
                ++torn;
                ++(rows[y].coloured ? split : whole);
                // A bare row begins at column 50 whichever way the tape runs. It would count as 50
                // to the left and spoil the sum.
                if (!rows[y].bare()) pulled += rows[y].edge - edge;
            }
            EXPECT_LE(torn, 2 * 32);
        }
        // Over the forty ticks both manners must turn up, each with more than 320 rows.
        EXPECT_GT(whole, 40 * 8);
        EXPECT_GT(split, 40 * 8);
        // The sum tells the direction: below zero the rows were pulled to the left.
        EXPECT_EQ(pulled < 0, backwards);
    }
}

TEST_F(PlayheadRewindEffectTest, KeepsABandUntilTheNextTickAndThenLetsThePictureBeWhole) {
    effect->tick();
    draw();
    // With the picture hidden, what is drawn next can only come from the effect, which must still
    // have its band without another tick.
    picture->visible = false;
    const auto torn = [&] {
        // On black ground any row that isn't wholly black was drawn by the effect.
        const auto rows = draw();
        return std::ranges::any_of(rows, [](const Row& row) { return row.edge < width; });
    };
    offscreen.canvas().clear({0, 0, 0});
    EXPECT_TRUE(torn());
    offscreen.canvas().clear({0, 0, 0});
    // Takes the band away at once; no tick is needed.
    effect->clear();
    EXPECT_FALSE(torn());
}
