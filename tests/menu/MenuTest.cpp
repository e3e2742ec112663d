/*
 * A map of four levels and two endings is shown for different states of the player and worked by
 * finger and by remote control. show() keeps one menu for a whole test and puts it on the screen
 * anew, so a later visit must not carry anything wrong over from an earlier one. The tests set the
 * record and the endings first, call show(), and then read the strip's place, the look of the
 * levels and the reports of where the player wants to go. Columns and indices count from 0, but
 * centerLevel from 1.
 */
#include "menu/Menu.h"

#include "ScreenTest.h"

#include <cmath>

namespace {

constexpr int regular = 4; // levels before the two endings
constexpr int count = regular + 2;

PackageContent mapOfFourLevels() {
    std::vector<Part> levels;
    for (int index = 0; index < count; ++index) {
        const float x = 693 * std::min(index, regular);
        // Both endings share the column after the last level, at 2772, one above the line of
        // levels and one below it.
        const float y = index < regular ? 0 : index == regular ? -250 : 250;
        levels.push_back(part("line_" + std::to_string(index + 1), "dot", x, y));
        levels.push_back(part("level_" + std::to_string(index + 1), "Level", x, y));
    }
    const std::vector<Label> looks = {{"closed", 1}, {"open", 2}, {"selected", 3}};
    const std::vector<Label> buttonLooks = {{"idle", 1}, {"selected", 2}};
    // The three buttons lie on the same spot here. It is left to the menu to move them apart,
    // which the tests of the buttons rely on.
    return {"Map",
            {{"sky", Image::plain({}, {-250, 0, 2772, 1280})},
             {"dot", Image::plain({}, {-90, -90, 180, 180})},
             {"Badge", clip({part("", "dot")}, {{"1", 1}, {"2", 2}, {"3", 3}})},
             {"Button", clip({part("", "dot"), part("pic_new", "Badge")}, buttonLooks)},
             {"Level", clip({part("", "dot"), part("color", "dot")}, looks)},
             {"PortalAnmClip", clip({part("", "dot")}, {{"1", 1}, {"2", 2}, {"3", 3}})},
             {"PortalOverAnmClip", clip({part("", "dot")})},
             {"Strip", clip(levels)},
             {"Map", clip({part("", "sky"), part("levels", "Strip", 0, 640),
                           part("b_back", "Button", 0, 130), part("b_settings", "Button", 0, 130),
                           part("b_gal", "Button", 0, 130)})}}};
}

struct MenuTest : ScreenTest {
    MenuTest()
        : ScreenTest("menu", mapOfFourLevels()) {
        shell.numLevels = regular;
    }

    // Shows the map anew, for the player's present state.
    void show(std::uint32_t centerLevel = 0) {
        if (!menu) {
            menu = std::make_shared<Menu>(shell);
            menu->onBack = [this] { reports += "back "; };
            menu->onGallery = [this] { reports += "gallery "; };
            menu->onSettings = [this] { reports += "settings "; };
            menu->onPlay = [this](std::uint32_t index) {
                reports += "play" + std::to_string(index) + " ";
            };
            menu->loadContent();
            frames(1);
        }
        reports.clear();
        menu->leave();
        // Set before the menu is added, as that is when it picks the column to show; 0 leaves the
        // choice to the menu. No frame runs afterwards, so the tests see the map as it first
        // appears.
        menu->centerLevel = centerLevel;
        shell.container->add(menu);
    }

    // The strip is looked for one step below the map's children, as the menu gives it a holder of
    // its own.
    Node& strip() const {
        for (const NodeRef& node : menu->children().front()->children())
            if (const NodeRef found = node->child("levels")) return *found;
        throw std::runtime_error("The strip has gone");
    }
    Clip& level(int index) const {
        return *strip().child<Clip>("level_" + std::to_string(index + 1));
    }
    NodeRef button(const char* name) const { return menu->children().front()->child(name); }

    // The column in the middle, from 0.
    double middle() const { return -strip().x / 693; }

    // Each level as a letter: open, closed or hidden.
    std::string looks() const {
        std::string looks;
        for (int index = 0; index < count; ++index) {
            const bool visible = level(index).visible;
            // The line of a level must come and go with it, which is checked here for whichever
            // test asks for the looks.
            EXPECT_EQ(strip().child("line_" + std::to_string(index + 1))->visible, visible);
            // A level that has the focus is in frame 3 and counts as open too.
            looks += !visible ? 'h' : level(index).currentFrame() == 1 ? 'c' : 'o';
        }
        return looks;
    }

    std::shared_ptr<Menu> menu;
};

} // namespace

TEST_F(MenuTest, ShowsHowFarThePlayerHasCome) {
    struct Case {
        std::uint32_t level, ending1, ending2, centerLevel;
        const char* looks;
        double middle;
    };
    // Two closed levels are shown ahead of the furthest open one: level 0 gives "occhhh", and
    // level 3 brings both endings into sight. An ending opens with any of the values used here, 1
    // or 2, and then the map starts at column 4 unless centerLevel says otherwise. The last case
    // repeats the first, to see everything closed and hidden again.
    const Case cases[] = {{0, 0, 0, 0, "occhhh", 0}, {1, 0, 0, 0, "oocchh", 1},
                          {2, 0, 0, 1, "ooochh", 0}, {3, 0, 0, 0, "oooocc", 3},
                          {3, 0, 1, 0, "ooooco", 4}, {3, 2, 0, 0, "oooooc", 4},
                          {3, 1, 2, 2, "oooooo", 1}, {0, 0, 0, 0, "occhhh", 0}};
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.looks);
        record.level = expected.level;
        endings.setEnding(0, expected.ending1);
        endings.setEnding(1, expected.ending2);
        show(expected.centerLevel);
        EXPECT_EQ(looks(), expected.looks);
        EXPECT_EQ(middle(), expected.middle);
    }
}

TEST_F(MenuTest, AMapWithFewerLevelsThanTheTableStopsAtItsLast) {
    shell.numLevels = 20;
    record.level = 12;
    show(13);
    // Neither the 20 levels of the shell nor level 13 exist in this map, so the strip ends at its
    // last column, -2772.
    EXPECT_EQ(strip().x, -level(count - 1).x);
}

TEST_F(MenuTest, TheStripSettlesOnALevel) {
    struct Case {
        double from, pull;
        int still; // frames before the finger lets go
        double to;
    };
    // Half a column is 346.5: a pull of just that falls back to the level it came from, and one
    // unit more goes on. Without still frames the swing is added, so 100 is enough.
    const Case cases[] = {
        {2, -300, 5, 2},  {2, -346.5, 5, 2}, {2, -347.5, 5, 3},
        {2, 400, 5, 1},   {2, -100, 0, 3}, // with a swing
        {2, 1200, 0, 0},                   // and not beyond the first
        {2, -1800, 0, 3},                  // nor the furthest that is open
    };
    record.level = 3;
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.pull);
        show(expected.from + 1);
        pull(expected.pull);
        // Before the next frame the strip has followed the finger exactly, even past the furthest
        // open level: -1800 from column 2 gives about 4.6.
        EXPECT_NEAR(middle(), expected.from - expected.pull / 693, 1e-9);
        frames(expected.still);
        pointer(PointerAction::Release, 0);
        frames(120);
        EXPECT_EQ(middle(), expected.to);
    }
}

TEST_F(MenuTest, BeyondItsEndTheStripGivesWayLikeRubber) {
    show();
    pull(300);
    EXPECT_DOUBLE_EQ(strip().x, 300);
    pointer(PointerAction::Move, 1700);
    frames(1);
    // The first frame beyond the end takes back a fortieth of the way, 300 to 292.5, although the
    // finger has gone further.
    EXPECT_DOUBLE_EQ(strip().x, 300 * 0.975);
    frames(40);
    const double before = strip().x;
    pointer(PointerAction::Move, 1800);
    frames(1);
    EXPECT_GT(strip().x, before);
    // Later the strip does follow again, but by less than the 100 units of the finger.
    EXPECT_LT(strip().x, before + 100);
    pointer(PointerAction::Release, 1800);
    frames(120);
    EXPECT_EQ(strip().x, 0);
}

TEST_F(MenuTest, LevelsGrowAndTakeOnColourTowardsTheMiddle) {
    record.level = 3;
    show(2);
    EXPECT_EQ(level(1).scaleX, 1);
    EXPECT_EQ(level(1).child("color")->alpha, 1);
    EXPECT_EQ(level(2).scaleX, 0.75);
    pull(-693. / 4);
    // Size falls from 1 to 0.75 over one column: a quarter away it is 1 - 0.25 / 4, and for the
    // neighbour, three quarters away, 1 - 0.25 * 3 / 4. Colour falls all the way to 0, so the
    // neighbour has 0.25 of it.
    EXPECT_NEAR(level(1).scaleX, 0.9375, 1e-9);
    EXPECT_NEAR(level(2).scaleX, 0.8125, 1e-9);
    EXPECT_NEAR(level(2).child("color")->alpha, 0.25, 1e-9);
}

TEST_F(MenuTest, PortalsTurnAroundTheLevelsNearTheMiddle) {
    using Places = std::vector<std::pair<double, double>>; // columns, and how bright they are
    const auto portals = [this] {
        Places places;
        // Portals are the strip's children without a name; those that are hidden or faded out
        // don't count.
        for (const NodeRef& node : strip().children())
            if (node->name.empty() && node->visible && node->alpha > 0)
                places.emplace_back(node->x / 693, node->alpha);
        return places;
    };
    record.level = 3;
    endings.setEnding(0, 1);
    endings.setEnding(1, 1);
    show(4);
    EXPECT_EQ(portals(), Places({{3, 1}, {3, 1}})) << "one behind the level, one in front";
    pull(-693. / 4);
    // Between the columns the last level and both endings are near enough, with two portals each.
    EXPECT_EQ(portals().size(), 6);
    show();
    EXPECT_EQ(portals(), Places({{4, 1}, {4, 1}, {4, 1}, {4, 1}}));
    frames(3);
    // The first child lies behind the levels and plays its frames, the last lies in front and
    // turns.
    EXPECT_GT(std::static_pointer_cast<Clip>(strip().children().front())->currentFrame(), 1);
    EXPECT_GT(strip().children().back()->rotation, 0);
}

TEST_F(MenuTest, ATapPlaysWhatIsInTheMiddle) {
    record.level = 3;
    show(3);
    // The neighbours are open as well, but a tap plays a level only in the middle column.
    tap(1136 - 693);
    tap(1136 + 693);
    EXPECT_EQ(reports, "");
    tap(1136);
    tap(1136); // the player is on his way already
    stage.key(Key::Back, true);
    EXPECT_EQ(reports, "play2 ");

    // A finger may slip by 64 units and still tap; with 65 it has pulled the strip.
    for (const auto& [way, expected] : {std::pair{64., "play2 "}, {65., ""}}) {
        show(3);
        pull(way);
        pointer(PointerAction::Release, 1136);
        EXPECT_EQ(reports, expected);
    }

    endings.setEnding(1, 1);
    // The strip stands at 640, so the endings are at 390 and 890, and the height of the tap
    // decides between them.
    for (const auto& [y, expected] : {std::pair{390, ""}, {890, "play5 "}}) {
        show();
        tap(1136, y);
        EXPECT_EQ(reports, expected) << "the first ending is closed";
    }
}

TEST_F(MenuTest, ButtonsStandAtTheSidesOfTheScreen) {
    shell.container->x = 100;
    show();
    // A unit of the content is half a unit of the screen, and the container's shift has to be
    // taken out: at 100 the back button lies at -13, which is 93.5 on the screen.
    EXPECT_EQ(shell.container->x + button("b_back")->x / 2, 187. / 2);
    EXPECT_EQ(shell.container->x + button("b_gal")->x / 2, 1336 - 187. / 2);
    shell.container->x = 0;
    for (const auto& [name, expected] : {std::pair{"b_back", "back "}, {"b_gal", "gallery "}}) {
        show();
        tap(button(name)->x, 130);
        EXPECT_EQ(reports, expected);
    }
    show();
    stage.key(Key::Back, true);
    EXPECT_EQ(reports, "back ");
}

TEST_F(MenuTest, ItCanBeQuitAndEmptiedAtAnyTime) {
    record.level = 3;
    record.extra = 1;
    show();
    pull(693. / 4);
    // The finger is still down when the menu quits, at column 2.75. The strip neither settles on a
    // level nor follows the next pull.
    menu->quit();
    pull(300);
    EXPECT_EQ(middle(), 2.75) << "neither the old press moves the strip nor the new one";

    EXPECT_TRUE(menu->contentLoaded());
    menu->unloadContent();
    frames(1);
    EXPECT_FALSE(menu->contentLoaded() || stage.classes.has("Map"));
    EXPECT_TRUE(menu->children().empty());
    EXPECT_EQ(stage.tweens.count(), 0) << "the portals and the badge are at rest";
}

TEST_F(MenuTest, ABadgeTellsOfNewPictures) {
    const auto badge = [this] { return button("b_gal")->child<Clip>("pic_new"); };
    // The first and third picture are found and only the third is viewed, so there is one to tell
    // of.
    record.extra = 5;
    record.extraViewed = 4;
    show();
    ASSERT_TRUE(badge());
    frames(4);
    EXPECT_GT(badge()->currentFrame(), 1);
    record.extraViewed = 5;
    show();
    EXPECT_FALSE(badge());
}

TEST_F(MenuTest, ARemoteGoesFromLevelToLevelAndDownToTheSecondEnding) {
    shell.tvOS = true;
    shell.container->openToPointer(false);
    record.level = 3;
    endings.setEnding(0, 2);
    endings.setEnding(1, 1);
    show();
    // Time for the map to come to rest before the first key.
    frames(60);
    struct Step {
        Key key;
        int focus; // the level's index; -1 when a button has it
        double middle;
    };
    // The endings are one column, so the way from 5 to 4 or back leaves the middle where it is,
    // and left from either leads to 3. Up from an ordinary level goes to the buttons, and down
    // returns to the level that was left.
    const Step steps[] = {{Key::Left, 3, 3},   {Key::Down, 3, 3}, {Key::Right, 4, 4},
                          {Key::Down, 5, 4},   {Key::Up, 4, 4},   {Key::Down, 5, 4},
                          {Key::Left, 3, 3},   {Key::Left, 2, 2}, {Key::Up, -1, 2},
                          {Key::Right, -1, 2}, {Key::Down, 2, 2}};
    for (const Step& step : steps) {
        SCOPED_TRACE(&step - steps);
        press(step.key);
        EXPECT_EQ(middle(), step.middle);
        for (int index = 0; index < count; ++index) {
            // Exactly one level may look selected, big and coloured; with the focus on a button,
            // at -1, all six are back to plain open.
            EXPECT_EQ(level(index).currentFrame(), index == step.focus ? 3 : 2) << index;
            EXPECT_EQ(level(index).scaleX, index == step.focus ? 1 : 0.75) << index;
            EXPECT_EQ(level(index).child("color")->alpha, index == step.focus) << index;
        }
    }
    press(Key::Select);
    press(Key::Menu); // which nobody hears any more
    EXPECT_EQ(reports, "play2 ");

    show(3);
    frames(60);
    EXPECT_EQ(level(2).currentFrame(), 3) << "the level just left still has the focus";
    press(Key::Up);
    press(Key::Select);
    EXPECT_EQ(reports, "settings ");
    show();
    EXPECT_EQ(middle(), 4) << "the ending has it again";
    press(Key::Menu);
    EXPECT_EQ(reports, "back ");
}

TEST_F(MenuTest, WithBothEndingsOpenTheFocusShowsAtOnceAndLeadsDown) {
    shell.tvOS = true;
    record.level = 3;
    endings.setEnding(0, 2);
    endings.setEnding(1, 2);
    // The first ending gets the focus in each case, also after coming from the second at 6. No
    // frame follows show(), so its size and colour must be there from the start and not grow into
    // place.
    for (const int centerLevel : {0, 0, 5, 6}) { // from Home, and from either ending
        SCOPED_TRACE(centerLevel);
        show(centerLevel);
        EXPECT_EQ(level(4).currentFrame(), 3);
        EXPECT_EQ(level(4).scaleX, 1);
        EXPECT_EQ(level(4).child("color")->alpha, 1);
        press(Key::Down);
        EXPECT_EQ(level(5).currentFrame(), 3);
        press(Key::Up);
        EXPECT_EQ(level(4).scaleX, 1);
    }
}
