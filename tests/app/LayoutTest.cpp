#include "app/Layout.h"

#include <gtest/gtest.h>

TEST(LayoutTest, TheContentFillsTheHeightOfEveryScreen) {
    struct Case {
        double width, height;
        bool android;
        double x;         // of the content's space
        double blackFrom; // below 0 when nothing is black
    };
    const Case cases[] = {
        {1136, 640, true, 0, -1},     // the proportions of the content
        {1280, 720, true, 1, -1},     // a little wider
        {1280, 640, true, 72, -1},    // both sides show more of the content
        {1500, 640, true, 125, 1386}, // but no more than there is
        {1500, 640, false, 182, -1},    {1024, 768, true, -170, -1}, // cut at both sides
        {1024, 768, false, -169.6, -1},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(testing::Message() << expected.width << " x " << expected.height);
        Stage stage(expected.width, expected.height);
        stage.classes.define("sheet", Image::plain({}, {0, 0, 1, 1}));
        const Layout layout(stage, expected.android);
        EXPECT_DOUBLE_EQ(layout.container->scaleY * Layout::baseHeight, expected.height);
        EXPECT_NEAR(layout.container->x, expected.x, 0.001);
        EXPECT_EQ(layout.extraCollectedPopupContainer->x, layout.container->x);

        const auto& shown = layout.picture->children();
        EXPECT_EQ(shown.size() > 1 && shown.back()->bounds().width > 11, expected.blackFrom >= 0);
        if (expected.blackFrom >= 0) {
            EXPECT_EQ(shown.back()->bounds().x, expected.blackFrom);
        }

        const NodeRef overlay = layout.overlay("sheet");
        layout.container->add(overlay);
        const Rect covered = layout.container->toScreen().around(overlay->bounds());
        EXPECT_LE(covered.x, 0);
        EXPECT_GE(covered.right(), expected.width);
    }
}
