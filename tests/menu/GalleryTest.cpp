/*
 * The gallery is played through with a small wall of seven pictures, by finger and by remote
 * control. show() builds it once and afterwards takes it off and puts it on again, so a test can
 * change the record in between and see the gallery read it anew. What it reports goes two ways:
 * into the string reports, in order, and, for viewed pictures, back into the record, so that the
 * next visit knows of them. Found and viewed pictures are bits, the lowest for the first picture.
 */
#include "menu/Gallery.h"

#include "ScreenTest.h"
#include "stage/Picture.h"

namespace {

constexpr int count = 7;        // two rows of thumbnails
constexpr int pageWidth = 2036; // from one picture to the next

std::string picture(int index) {
    return "picture_" + std::to_string(index + 1);
}

float column(int index) {
    // Five thumbnails make a row: index 6 is the second of the lower row, at 736.
    return 336 + 400 * (index % 5);
}

PackageContent galleryOfSeven() {
    std::vector<Part> thumbnails, pictures;
    for (int index = 0; index < count; ++index) {
        const float y = 400 + 300 * (index / 5);
        thumbnails.push_back(part(picture(index), "Thumbnail", column(index), y));
        pictures.push_back(part(picture(index), "Picture"));
    }
    // The order of the labels matters to the checks below: frame 1 is a hidden picture and frame 2
    // a found one.
    const std::vector<Label> looks = {{"hidden", 1}, {"found", 2}}, badge = {{"1", 1}, {"2", 2}};
    std::vector<Label> pages;
    // One frame for a picture, so page 0 is frame 1.
    for (int index = 0; index < count; ++index) pages.push_back({picture(index), index + 1});
    return {"Wall",
            {{"plaster", Image::plain({}, {-250, 0, 2772, 1280})},
             {"dot", Image::plain({}, {-90, -90, 180, 180})},
             {"canvas", Image::plain({}, {-897.5, -500, 1795, 1000})},
             {"Button", clip({part("", "dot")})},
             {"Badge", clip({part("", "dot")}, badge)},
             {"Thumbnail",
              clip({part("mc_selected", "dot"), part("", "dot"), part("pic_new", "Badge")}, looks)},
             {"Picture", clip({part("", "canvas")}, looks)},
             {"Pages", clip({part("", "dot")}, pages)},
             {"Thumbnails", clip(thumbnails)},
             {"Pictures", clip(pictures)},
             {"Wall",
              clip({part("", "plaster"), part("thumbnails", "Thumbnails"),
                    part("b_back", "Button", 0, 130), part("b_x", "Button", 0, 130),
                    part("dir_l", "Button", 0, 640), part("dir_r", "Button", 0, 640),
                    part("pg", "Pages", 1136, 1200), part("pictures", "Pictures", 1136, 640)})}}};
}

struct GalleryTest : ScreenTest {
    GalleryTest()
        : ScreenTest("gallery", galleryOfSeven()) {
        shell.darkOverlay = std::make_shared<Picture>(Image::plain({}, {-250, 0, 2772, 1280}));
        // The gallery finds the way to unlock achievements in the stage's registry; here it only
        // writes the key to the reports.
        stage.registry.write("unlockAchievement", UnlockAchievement([this](const std::string& key) {
                                 reports += key + " ";
                             }));
    }

    // Shows the gallery anew, for what the player has found.
    void show() {
        // The content is loaded for a new gallery alone. A test that unloads it has to load it
        // again before it calls show().
        if (!gallery) {
            gallery = std::make_shared<Gallery>(shell);
            gallery->onBack = [this] { reports += "back "; };
            gallery->onViewedChange = [this](std::uint32_t extraViewed) {
                record.extraViewed = extraViewed;
                reports += std::to_string(extraViewed) + " ";
            };
            gallery->loadContent();
            frames(1);
        }
        // Cleared before the gallery leaves, so a report made on leaving would still be seen by
        // the test.
        reports.clear();
        gallery->leave();
        shell.container->add(gallery);
        frames(1);
    }

    void open(int index) {
        tap(column(index), 400 + 300 * (index / 5));
        frames(30);
    }

    // The picture to be seen, from 0; -1 when there is none.
    double page() const {
        // The strip moves to the left by a page's width for each picture: at -2936 it is 4072 from
        // the middle, which is page 2. While it moves the result is a fraction.
        const NodeRef strip = gallery->child("pictures");
        return strip ? (1136 - strip->x) / pageWidth : -1;
    }

    bool shows(const char* sign) const {
        const NodeRef node = gallery->child(sign);
        // A sign that is still fading in or out doesn't count as shown.
        return node->visible && node->alpha == 1;
    }

    // Each thumbnail as a letter: hidden, found or new, and a capital shines.
    std::string looks() const {
        std::string looks;
        const NodeRef thumbnails = gallery->children().front()->child("thumbnails");
        for (const NodeRef& node : thumbnails->children()) {
            const auto& thumbnail = dynamic_cast<Clip&>(*node);
            const bool isNew = thumbnail.child("pic_new") != nullptr;
            // Being hidden goes first: a hidden picture is an h even if its badge were there.
            const char look = thumbnail.currentFrame() == 1 ? 'h' : isNew ? 'n' : 'f';
            looks += thumbnail.child("mc_selected")->visible ? std::toupper(look) : look;
        }
        return looks;
    }

    std::shared_ptr<Gallery> gallery;
};

} // namespace

TEST_F(GalleryTest, ANewPictureIsNewUntilItIsLookedAt) {
    record.extra = 0b101;
    record.extraViewed = 0b1;
    show();
    EXPECT_EQ(looks(), "fhnhhhh");
    // This picture hasn't been found, so opening it marks nothing as viewed and reports nothing.
    open(1);
    EXPECT_EQ(page(), 1) << "a hidden one can be opened too";
    press(Key::Back);
    open(2);
    press(Key::Back);
    open(2);
    // Only the first look at the third picture is reported: 0b100 joins 0b1 and makes 5.
    EXPECT_EQ(reports, "5 extras_photo_viewed ");
    EXPECT_EQ(looks(), "fhfhhhh");

    record.extra = record.extraViewed = 0;
    show();
    EXPECT_EQ(looks(), "hhhhhhh");
    record.extra = 0b100;
    show();
    EXPECT_EQ(looks(), "hhnhhhh");
}

TEST_F(GalleryTest, TheViewerShowsOnlyWhatIsCollected) {
    // The second set hides the first and third picture again, so a frame left over from the visit
    // before would be noticed.
    for (const std::uint32_t collected : {0b0000101, 0b1100010}) {
        record.extra = collected;
        show();
        open(0);
        for (int index = 0; index < count; ++index)
            EXPECT_EQ(gallery->child("pictures")->child<Clip>(picture(index))->currentFrame(),
                      collected & 1 << index ? 2 : 1)
                << picture(index);
        press(Key::Back);
    }
}

TEST_F(GalleryTest, APullTurnsOnePageAtMost) {
    // With no frames between the pull and the release the strip keeps its swing, and a pull of 120
    // is enough to turn the page. After five still frames the distance decides: 200 stays, 202
    // turns.
    struct Case {
        int from;
        double pull;
        int still; // frames before the finger lets go
        int to;
    };
    const Case cases[] = {
        {2, 0, 0, 2},     {2, -200, 5, 2}, {2, -202, 5, 3}, {2, 202, 5, 1},
        {2, -1100, 5, 3}, {2, -120, 0, 2}, {2, -300, 0, 3}, {2, 1100, 0, 1}, // with a swing
        {0, 700, 5, 0},   {6, -700, 0, 6},                                   // there are no more
    };
    record.extra = 0b1111111;
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.pull);
        // The picture that is opened counts as viewed beforehand, so that opening it changes
        // nothing and a change can come from the pull alone.
        record.extraViewed = 1 << expected.from;
        show();
        open(expected.from);
        const std::uint32_t before = record.extraViewed;
        pull(expected.pull);
        frames(expected.still);
        EXPECT_EQ(record.extraViewed, before) << "a picture that flies by is not looked at";
        pointer(PointerAction::Release, 1136 + expected.pull);
        // Time for the strip to settle, since page, arrows and the viewed bit are checked at rest.
        frames(90);
        EXPECT_EQ(page(), expected.to);
        EXPECT_EQ(gallery->child<Clip>("pg")->currentFrame(), expected.to + 1);
        EXPECT_EQ(shows("dir_l"), expected.to > 0);
        EXPECT_EQ(shows("dir_r"), expected.to < count - 1);
        EXPECT_TRUE(record.extraViewed & 1 << expected.to);
        press(Key::Back);
    }
}

TEST_F(GalleryTest, TheWayBackLeadsThroughThePictures) {
    show();
    open(3);
    // The same spot closes the viewer while it is open and leaves the gallery when it isn't, as
    // the last tap of this test shows.
    tap(187, 130);
    EXPECT_EQ(page(), -1);
    // The pictures are gone at once, but the dark overlay needs some frames to fade before it is
    // taken off.
    frames(30);
    EXPECT_FALSE(shell.darkOverlay->parent());
    open(3);
    pull(-300); // the strip stays where it is left
    press(Key::Back);
    EXPECT_EQ(page(), -1);
    // Closing the viewer is no way out of the gallery, and the picture opened here hasn't been
    // found.
    EXPECT_EQ(reports, "");
    press(Key::Back);
    press(Key::Back); // the player is on his way already
    EXPECT_EQ(reports, "back ");
    // Showing the gallery again makes it listen for the way back once more.
    show();
    tap(187, 130);
    EXPECT_EQ(reports, "back ");
}

TEST_F(GalleryTest, ItCanBeQuitAndEmptiedAtAnyTime) {
    show();
    open(3);
    pull(-300);
    // Quitting in the middle of a pull must not wait for a fade: viewer and overlay are gone
    // without another frame.
    gallery->quit();
    EXPECT_FALSE(gallery->child("pictures") || shell.darkOverlay->parent());
    open(3);
    EXPECT_EQ(page(), -1) << "it takes no more presses";

    show();
    open(3);
    gallery->unloadContent();
    EXPECT_FALSE(gallery->contentLoaded() || stage.classes.has("Wall"));
    EXPECT_TRUE(gallery->children().empty());
    // With its content the gallery has also given up the back key, which now finds nobody to
    // handle it.
    EXPECT_FALSE(stage.key(Key::Back, true));
    gallery->loadContent();
    frames(1);
    show();
    open(3);
    EXPECT_EQ(page(), 3);
}

TEST_F(GalleryTest, ARemoteGoesFromPictureToPicture) {
    shell.tvOS = true;
    shell.container->openToPointer(false);
    record.extra = 0b1111111;
    show();
    press(Key::Right);
    press(Key::Down);
    // From the first thumbnail right leads to the second and down to the one below it, index 6.
    EXPECT_EQ(looks(), "nnnnnnN");
    press(Key::Select);
    EXPECT_EQ(page(), 6);
    EXPECT_EQ(reports, "64 extras_photo_viewed ");
    reports.clear();
    EXPECT_TRUE(shows("dir_l") && !shows("dir_r"));
    stage.key(Key::Left, true); // an arrow points to the picture that is wanted
    frames(5);
    // Left asks for the picture before, while a swipe to the right drags the strip to the right,
    // which leads the same way: from 6 over 5 to 4.
    remote.view.lock()->swipeHandler({1, 0}); // a swipe pushes the pictures
    frames(60);
    EXPECT_EQ(page(), 4);
    // 64 and 16 for the pictures 6 and 4; the 32 of the one passed in between is missing.
    EXPECT_EQ(reports, "80 extras_photo_viewed ") << "only the one at which they stop";
    press(Key::Menu);
    EXPECT_EQ(page(), -1);
    press(Key::Select);
    EXPECT_EQ(page(), 4) << "its thumbnail has the focus";
    press(Key::Menu);
    press(Key::Menu);
    EXPECT_EQ(reports, "80 extras_photo_viewed back ");
}

TEST_F(GalleryTest, ARemoteOpensAPictureWithItsArrowsSet) {
    shell.tvOS = true;
    show();
    // The key goes to the stage directly and no frame follows, so the arrows must have their final
    // look in the moment of opening.
    stage.key(Key::Select, true);
    EXPECT_EQ(gallery->child("dir_l")->alpha, 0);
    EXPECT_TRUE(shows("dir_r"));
}

TEST_F(GalleryTest, APictureThatStillGlidesWhenTheGalleryIsLeftCountsAsViewed) {
    shell.tvOS = true;
    record.extra = 0b10;
    show();
    press(Key::Select);
    // No frame passes between these keys: the viewer is closed while the strip is on its way from
    // the first picture, which isn't found, to the second, which is.
    for (const Key key : {Key::Right, Key::Menu, Key::Menu}) stage.key(key, true);
    gallery->leave();
    frames(60);
    EXPECT_EQ(record.extraViewed, 0b10u);
}
