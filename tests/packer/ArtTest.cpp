/*
 * Writes small recipes to a temporary directory and checks what Art makes of them: bounds, pixels,
 * poses, the contents of packages and the messages of mistakes. The fixture lays down the picture
 * set once, and art() adds a shared recipe file and one for the level cave, whose things are then
 * asked for with cave/ before their names. Tests either ask Art directly for bounds, marks and
 * moves, or have it fill a PackageContent and look into that. Lengths are in units with y growing
 * downwards, and a picture holds 0.75 pixels for each unit.
 */
#include "tools/packer/art/Art.h"
#include "data/DataError.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace {

namespace fs = std::filesystem;

// A project of a few recipes, with a picture set of one subject: a stone, 16 by 8 on its sheet.
class ArtTest : public testing::Test {
protected:
    // The process number keeps test programs that run at the same time apart. Tests within one
    // process use the same directory in turn, as each fixture removes it at its end.
    ArtTest()
        : root(fs::temp_directory_path() / ("art-" + std::to_string(getpid()))) {
        // The subject has two paths, the white body and a red corner, so that shapes 1 and 2 can
        // be asked for and 3 is a mistake.
        write("set.json", R"({"icons": {"stone": {"body":
            "<g fill=\"none\"><path fill=\"#fff\" d=\"M4 12H20V20H4Z\"/><path fill=\"#ff0000\" d=\"M4 12H8V14H4Z\"/></g>"}}})");
    }

    ~ArtTest() override { fs::remove_all(root); }

    fs::path write(const fs::path& name, const std::string& text) {
        fs::create_directories((root / name).parent_path());
        // The stream is a temporary that closes at the end of this statement, so the text is on
        // the disk before the path is handed on.
        std::ofstream(root / name) << text;
        return root / name;
    }

    // Both files are written on each call, the level's one empty if it isn't given, so a further
    // call within a test replaces the recipes of the one before.
    Art art(const std::string& shared, const std::string& level = "") {
        return Art(root / "set.json",
                   {write("assets/art/things", shared), write("levels/cave/art", level)});
    }

    const fs::path root;
};

// Sorted, so that a test doesn't depend on the order of packing. A name that was packed twice
// would show up twice.
std::vector<std::string> names(const PackageContent& package) {
    std::vector<std::string> names;
    for (const auto& [name, definition] : package.definitions) names.push_back(name);
    std::ranges::sort(names);
    return names;
}

// The name has to be in the package and stand for an image; std::get throws for another kind of
// definition. The reference is good for as long as something holds the image, as the package does.
const Image& image(const PackageContent& package, const std::string& name) {
    const auto found =
        std::ranges::find(package.definitions, name, &std::pair<std::string, Definition>::first);
    return *std::get<std::shared_ptr<const Image>>(found->second);
}

// The text ends with a line break, so tests can append indented moves to the figure. Leg and shin
// reach 100 down from a body that is 95 above the ground, which leaves the knee some room to bend:
// a foot 20 to the side is about 97 away.
const std::string legs = R"(
picture dot box 0 0 4 4 ff0000
figure man
	part leg dot on body 0 0
	part shin dot on leg 0 50 bends back
	part foot dot on shin 0 50
	part body dot
	mark sole on foot 0 0
	rest body 0 -95 0
)";

} // namespace

TEST_F(ArtTest, MistakesAreNamedWithTheirLine) {
    // The number is the line in the file things. A circle is put down to the line where a itself
    // begins, and rows of pixels to the row that differs in length.
    const std::pair<const char*, const char*> cases[] = {
        {"picture a emoji/stone\npicture a emoji/stone", "things:2: expected a name"},
        {"picture a\n\tcircle 0 0 10 pinkish", "things:2: expected a colour"},
        {"picture a emoji/stone only 3", "things:1: expected a shape from 1 to 2"},
        {"picture a emoji/rock", "things:1: expected a subject of the picture set"},
        {"picture a\n\tb", "things:2: expected a symbol that there is instead of b"},
        {"picture a\n\tpixels 0 0 4\n\t\t..\n\t\t...", "things:4: expected 2 pixels"},
        {"clip a 10\n\temoji/stone in 5 20", "things:2: expected frames of the clip"},
        {"picture a box 0 0 0 0 ff0000", "things:1: expected something that can be seen"},
        {"picture a b\npicture b a", "things:1: expected something else than a itself"},
        {"clip a\n\tb\nclip b\n\ta", "things:1: expected something else than a itself"},
        {"clip a\n\temoji/stone show open", "things:2: expected a label that emoji/stone has"},
    };
    for (const auto& [recipe, message] : cases) {
        try {
            PackageContent package;
            art(recipe).addWhole(package, "a");
            // Without this a recipe that is accepted by mistake would pass the test.
            ADD_FAILURE() << "no mistake found in: " << recipe;
        } catch (const DataError& error) {
            // Looks for the message within the text, so more may stand around it.
            EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
        }
    }
}

TEST_F(ArtTest, ThingsStandOnTheGroundHoweverTheyAreTurned) {
    // The stone of 16 by 8 comes out as 160 by 80, with its middle at x 0 and its bottom at y 0.
    // Turned by 90 it is 80 wide and 160 high, and is put on the ground again.
    Art art = this->art("picture lying emoji/stone\npicture standing emoji/stone turn 90");
    const Rect lying = art.bounds("lying"), standing = art.bounds("standing");
    EXPECT_NEAR(lying.x, -80, 0.1);
    EXPECT_NEAR(lying.y, -80, 0.1);
    EXPECT_NEAR(lying.bottom(), 0, 0.1);
    EXPECT_NEAR(standing.x, -40, 0.1);
    EXPECT_NEAR(standing.y, -160, 0.1);
    EXPECT_NEAR(standing.bottom(), 0, 0.1);
}

TEST_F(ArtTest, PicturesHaveATransparentRimInTheirOwnColoursAndTilesHaveNone) {
    Art art = this->art("picture dot box 0 0 40 40 ff8000\n"
                        "picture tile\n\ttile 0 0 40 40\n\tbox 20 40 40 40 ff8000");
    PackageContent package;
    art.addWhole(package, "dot");
    art.addWhole(package, "tile");

    const Image& dot = image(package, "dot");
    // The first pixel belongs to the rim: invisible, but orange all the same, as smoothing at the
    // edge would otherwise mix in a foreign colour.
    const std::uint8_t* corner = dot.pixels().data();
    EXPECT_EQ(corner[3], 0);
    EXPECT_EQ(corner[0], 255);
    EXPECT_NEAR(corner[1], 128, 2);
    EXPECT_NEAR(dot.place().width, dot.width() / 0.75, 0.01);

    // 40 units at 0.75 give exactly 30 pixels, with no rim added, and the very first pixel is
    // opaque.
    const Image& tile = image(package, "tile");
    EXPECT_EQ(tile.width(), 30);
    EXPECT_EQ(tile.pixels().data()[3], 255);
    EXPECT_EQ(tile.place().width, 40);
}

TEST_F(ArtTest, PicturesCanBeWrittenPixelByPixel) {
    PackageContent package;
    // Cells of 40 units in two columns and two rows cover x from -40 to 40 and y from -80 to 0.
    // The points below are the middles of the four cells, and the dot leaves the last one empty.
    art("colour r ff0000\npicture hook\n\tpixels 0 0 40\n\t\trr\n\t\tr.").addWhole(package, "hook");
    const Image& hook = image(package, "hook");
    const auto alphaAt = [&](double x, double y) {
        // Measured from the place of the image, which takes in the rim. A pixel has four bytes,
        // the last of them alpha.
        const int column = (x - hook.place().x) * 0.75, row = (y - hook.place().y) * 0.75;
        return hook.pixels().data()[(row * hook.width() + column) * 4 + 3];
    };
    EXPECT_EQ(alphaAt(-20, -60), 255);
    EXPECT_EQ(alphaAt(20, -60), 255);
    EXPECT_EQ(alphaAt(-20, -20), 255);
    EXPECT_EQ(alphaAt(20, -20), 0);
}

TEST_F(ArtTest, NothingIsPackedTwiceAndSharedPicturesStayInTheirOwnPackage) {
    Art art = this->art("picture post emoji/stone\n"
                        "clip fence\n\tpost 0 0\n\tpost 90 0",
                        "clip yard\n\tfence\n\tfence 200 0\n\temoji/stone\n\tgate\n"
                        "picture gate emoji/stone");
    PackageContent shared, level;
    art.addWhole(shared, "fence");
    // The fence has brought the post along already, so this must not add a second one.
    art.addWhole(shared, "post");
    EXPECT_EQ(names(shared), (std::vector<std::string>{"fence", "post"}));
    // The fence is left out because it is shared, while the gate is found although it is written
    // after the yard. The stone comes along because the yard shows it directly; inside a picture
    // it is already drawn.
    art.addTo(level, "cave/yard");
    EXPECT_EQ(names(level), (std::vector<std::string>{"cave/gate", "cave/yard", "emoji/stone"}));
}

TEST_F(ArtTest, PanelsAreMadeForTheWidthInTheirName) {
    // At 600 the second side begins at 590 and is 10 wide, so it ends at 600. The third is there
    // from a width of 700 on and reaches from 500 to 1400.
    Art art = this->art("picture side\n\ttile 0 0 1 1\n\tbox 0.5 1 1 1 000000\n"
                        "panel wall\n\tside 0 0 wide 50%\n\tside 100%-10 0 scale 10 80\n"
                        "\tside 500 0 scale 900 1 over 700");
    // A panel exists only together with a width.
    EXPECT_FALSE(art.has("wall"));
    EXPECT_NEAR(art.bounds("wall/600").width, 600, 0.01);
    EXPECT_NEAR(art.bounds("wall/700").width, 1400, 0.01);
    EXPECT_NEAR(art.bounds("wall/4").width, 568, 0.01);
}

TEST_F(ArtTest, APictureCanShowWhatAClipBeginsWith) {
    Art art = this->art("picture post box 0 0 20 80 000000\n"
                        "clip gate 10\n\tpost 0 0\n\t\t10 900 0\n\tpost 80 0\n\tpost 500 0 in 2 9\n"
                        "each 2\n\tpicture print/N gate 0 0 scale 0.N");
    // In frame 1 the posts stand at 0 and 80 and are 20 wide, so they span -10 to 90, which is
    // 100. Neither the post that comes in frame 2 nor the way to 900 counts. The N of the recipe
    // runs through 1 and 2.
    for (const auto& [print, scale] : {std::pair{"print/1", 0.1}, {"print/2", 0.2}}) {
        EXPECT_NEAR(art.bounds(print).width, 100 * scale, 0.5);
        EXPECT_NEAR(art.bounds(print).height, 80 * scale, 0.5);
    }
}

TEST_F(ArtTest, ALevelHasItsOwnColours) {
    const std::string dot = "picture dot\n\ttile 0 0 4 4\n\tbox 2 4 4 4 paint";
    Art art = this->art("colour paint 0000ff\n" + dot, "colour paint ff0000\n" + dot);
    PackageContent package;
    art.addWhole(package, "dot");
    art.addWhole(package, "cave/dot");
    // The first byte is red: none in the shared blue, all of it in the level's own paint.
    EXPECT_EQ(image(package, "dot").pixels().data()[0], 0);
    EXPECT_EQ(image(package, "cave/dot").pixels().data()[0], 255);
}

TEST_F(ArtTest, AFootThatIsSetDownStaysWhileTheFigureIsCarriedOn) {
    Art art = this->art(legs + "	move walk 20 loops carries 80\n"
                               "		1   foot 20 0 0\n"
                               "		11  foot 20 0 0\n"
                               "		16  foot 60 -20 0\n");
    // The walk is the figure's first move, so its frames are also those of the figure. It carries
    // 80 in 20 frames, 4 a frame: by frame 11 that is 40, and the sole is at -20 to stay on 20.
    const Move walk = art.moves("man").at(0);
    for (int frame = walk.from; frame <= 11; ++frame) {
        const Pose sole = art.mark("man", "sole", frame);
        const double carried = walk.carries * (frame - 1) / (walk.to - walk.from + 1);
        EXPECT_NEAR(sole.x + carried, 20, 0.01) << frame;
        EXPECT_NEAR(sole.y, 0, 0.01) << frame;
    }
    // The round closes: one frame more would show the first one again.
    EXPECT_NEAR(art.mark("man", "sole", 20).x, 20, 8);
}

TEST_F(ArtTest, AFigureInAClipPlaysItsMoves) {
    Art art = this->art(legs + "	move rest 5\n"
                               "		1   leg 0\n"
                               "	move kick 3\n"
                               "		1   leg -90\n"
                               "	move swing 2 loops\n"
                               "		1   leg 20\n"
                               "clip dance 9\n"
                               "	man 10 0 plays kick\n"
                               "		5  plays swing\n"
                               "		9  50 0\n");
    const Part& man = art.timeline("dance")->parts.at(0);
    std::string shown;
    // The moves lie one behind the other: rest in 1 to 5, kick in 6 to 8, swing in 9 and 10. The
    // kick holds its last frame, 8, until the swing starts in frame 5 and goes round.
    for (int frame = 1; frame <= 9; ++frame) shown += std::to_string(man.poseAt(frame).shows) + " ";
    EXPECT_EQ(shown, "6 7 8 8 9 10 9 10 9 ");
    // The man stays at 10 until frame 5, then moves to 50 by frame 9, so frame 7 is halfway.
    EXPECT_EQ(man.poseAt(7).x, 30);
}

TEST_F(ArtTest, FiguresTakeOverTheMovesOfOthersInTheirOwnSize) {
    Art art = this->art(legs + "	move kick 10\n"
                               "		1   leg 0\n"
                               "		10  leg -90\n"
                               "picture big box 0 0 9 9 00ff00\n"
                               "figure giant like man scale 2\n"
                               "	part foot big\n");
    EXPECT_EQ(art.moves("giant").at(0).name, "kick");
    // At -90 the leg of 100 points sideways from a body at height 95. Twice the size makes that
    // 200 and -190; the foot of its own doesn't move the mark.
    const Pose sole = art.mark("giant", "sole", 10);
    EXPECT_NEAR(sole.x, 200, 0.01);
    EXPECT_NEAR(sole.y, -190, 0.01);
    EXPECT_NEAR(sole.rotation, -90, 0.01);
}
