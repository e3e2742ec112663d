/*
 * Tests that a package comes back from its file as it was written, and that a damaged one is
 * refused with a DataError that says where and why. One test writes a clip, a picture and a sound
 * and reads them again. The others build broken input by hand, below the level of `writePackage`,
 * and compare the message. `errorOf` does this for a single definition, so that a case needs to
 * give just that definition and the reason expected.
 */
#include "stage/PackageFile.h"
#include "data/Amf3.h"
#include "data/DataError.h"
#include "data/Zlib.h"
#include "device/Sound.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <sstream>

namespace {

// The smallest beginning of a recording that passes for one.
Bytes recording() {
    std::string file(44, '\0');
    // Each replacement is as long as what it replaces, so the later offsets hold and the file
    // stays 44 bytes long.
    file.replace(0, 4, "OggS");
    file[6] = 1; // one frame
    file.replace(28, 7, "\1vorbis");
    file.replace(39, 3, "\2\x44\xac");
    return Bytes(std::vector<std::uint8_t>(file.begin(), file.end()));
}

// Puts a timeline into one line of text, so that two of them can be compared at once and a
// difference can be read in the failure. A field that isn't written here isn't compared. Numbers
// get the stream's six digits, which is enough for those in the test, such as 100.25.
std::string describe(const Timeline& timeline) {
    std::ostringstream text;
    text << timeline.frames << " frames";
    for (const Label& label : timeline.labels) text << " | " << label.name << " in " << label.frame;
    for (const Cue& cue : timeline.cues) {
        text << " | cue " << cue.frame;
        for (const Command& command : cue.commands) {
            text << ' ' << command.name;
            // An argument gives its text, if it has one, and its number as well, so a text that
            // came back as a number would show.
            for (const Value& argument : command.arguments)
                text << ',' << (argument.text() ? *argument.text() : "") << argument.number();
        }
    }
    for (const Part& part : timeline.parts) {
        text << " | " << part.name << '(' << part.symbol << ") " << part.from << '-' << part.to;
        for (const Pose& pose : part.poses)
            text << " / " << pose.frame << ": " << pose.x << ' ' << pose.y << ' ' << pose.scaleX
                 << ' ' << pose.scaleY << ' ' << pose.rotation << ' ' << pose.alpha << ' '
                 << pose.shows << ' ' << int(pose.glide);
    }
    for (const std::string& mark : timeline.marks) text << " | " << mark;
    return text.str();
}

// What is said about the one definition of a package.
std::string errorOf(const Value::Entry& definition) {
    // A package with one definition called "Thing", built as a plain value so that it can hold
    // what the real types wouldn't.
    const Value definitions = Value::list({Value::object({{"name", "Thing"}, definition})});
    const Value package = Value::object({{"definitions", definitions}});
    try {
        readPackage(compress(writeAmf3(package)), "village.pack");
    } catch (const DataError& error) {
        // The place is checked here and cut off, so the cases list the bare reason. If it is
        // missing, the whole text comes back and matches no reason.
        const std::string text = error.what(), place = "village.pack: Thing: ";
        return text.starts_with(place) ? text.substr(place.size()) : "no place in: " + text;
    }
    return "none";
}

} // namespace

TEST(PackageFile, KeepsEverything) {
    Timeline timeline;
    timeline.frames = 40;
    // Two labels may share a frame, and both have to come back in this order.
    timeline.labels = {{"start", 1}, {"end", 40}, {"last", 40}};
    timeline.cues = {{7, {{"playFX", {"birds", 0.75}}, {"stop", {}}}}, {40, {{"goOn", {}}}}};
    // The last pose of "hero" lies in frame 40, after the part's end in 30, and the second part
    // has no name; both are allowed and must be kept.
    timeline.parts = {
        {"hero",
         "hero/walking",
         1,
         30,
         {{1, -12.5, 640, 0.5, 1, -90, 1, 0, Glide::Soft},
          {12, 100.25, 640, -0.5, 1, 0, 0.25, 3, Glide::Jump},
          {40, 100.25, -8, -0.5, 1, 0, 0.25, 0, Glide::Steady}}},
        {"", "tree", 31, 40, {{31}}},
    };
    timeline.marks = {"fixed"};
    // Two pixels of four bytes each, for the picture of 2 by 1.
    const Bytes pixels({1, 2, 3, 4, 5, 6, 7, 8});

    PackageContent content;
    content.root = "Level";
    content.definitions = {
        {"Level", std::make_shared<const Timeline>(timeline)},
        {"tree", std::make_shared<const Image>(2, 1, pixels, Rect{-1, -0.5, 2, 1})},
        {"SFX_birds", std::make_shared<const Sound>(recording())},
    };
    const PackageContent read = readPackage(writePackage(content), "village.pack");

    EXPECT_EQ(read.root, "Level");
    // Has to end the test on failure, since the lines below reach into the list by index.
    ASSERT_EQ(read.definitions.size(), 3u);
    EXPECT_EQ(read.definitions[1].first, "tree");
    // `std::get` throws if a definition has come back as another kind.
    const auto& clip = *std::get<std::shared_ptr<const Timeline>>(read.definitions[0].second);
    const auto& image = *std::get<std::shared_ptr<const Image>>(read.definitions[1].second);
    const auto& sound = *std::get<std::shared_ptr<const Sound>>(read.definitions[2].second);
    EXPECT_EQ(describe(clip), describe(timeline));
    EXPECT_EQ(image.width(), 2);
    EXPECT_EQ(image.height(), 1);
    EXPECT_EQ(image.place().y, -0.5);
    EXPECT_EQ(image.place().width, 2);
    EXPECT_TRUE(std::ranges::equal(image.pixels(), pixels));
    EXPECT_TRUE(std::ranges::equal(sound.encoded(), recording()));
}

TEST(PackageFile, RefusesClipsThatMakeNoSense) {
    // The first case is whole and shows the layout: length 10; 2 labels in 5 and 5; 1 cue in 5
    // with 0 commands; 1 part from 1 to 10 with 2 poses, in 1 and 10; 0 marks. The others break
    // one rule each. Labels may share a frame but not go back, while cues and poses must each come
    // later than the one before.
    struct {
        Value::Integers numbers; // the length; labels, cues, parts and marks, each counted
        const char* error;
    } const cases[] = {
        {{10, 2, 5, 5, 1, 5, 0, 1, 1, 10, 2, 1, 0, 10, 4, 0}, "none"},
        {{}, "the clip ends too early"},
        {{0}, "the length of a clip can't be 0"},
        {{10, 1 << 30, 1}, "how many things follow can't be 1.07374e+09"},
        {{10, 2, 5, 4, 0, 0, 0}, "the labels are out of order"},
        {{10, 1, 11, 0, 0, 0}, "the frame of a label can't be 11"},
        {{10, 0, 2, 5, 0, 5, 0, 0, 0}, "the cues are out of order"},
        {{10, 0, 1, 0, 0, 0, 0}, "the frame of a cue can't be 0"},
        {{10, 0, 0, 1, 0, 9, 0, 0}, "the first frame of a part can't be 0"},
        {{10, 0, 0, 1, 5, 4, 0, 0}, "the last frame of a part can't be 4"},
        {{10, 0, 0, 1, 1, 9, 0, 0}, "a part has no pose"},
        {{10, 0, 0, 1, 1, 9, 2, 3, 0, 3, 0, 0}, "the poses of a part are out of order"},
        {{10, 0, 0, 1, 1, 9, 1, 11, 0, 0}, "the frame of a pose can't be 11"},
        {{10, 0, 0, 1, 1, 9, 1, 1, 5, 0}, "the glide of a pose can't be 5"},
        {{10, 0, 0, 1, 1, 9, 1, 1, 0x4000, -1, 0}, "the frame that a part shows can't be -1"},
        {{10, 0, 0, 1, 1, 9, 1, 1, 0x100}, "the clip ends too early"},
        {{10, 0, 0, 0, 6}, "the clip ends too early"},
    };
    // The numbers can't hold names, so these come from a list of their own, the same for all
    // cases.
    const Value words = Value::list({"a", "b", "c", "d", "e"});
    for (const auto& [numbers, error] : cases)
        EXPECT_EQ(errorOf({"clip", Value::object({{"numbers", numbers}, {"words", words}})}),
                  error);
}

TEST(PackageFile, RefusesPicturesAndSoundsThatMakeNoSense) {
    // There are always four bytes, which is one pixel, so 1 by 1 is the only size that fits.
    const auto picture = [](int width, int height, Value place) {
        return errorOf({"picture", Value::object({{"width", width},
                                                  {"height", height},
                                                  {"pixels", Bytes({1, 2, 3, 4})},
                                                  {"place", place}})});
    };
    const Value place = Value::Doubles{0, 0, 1, 1};
    EXPECT_EQ(picture(1, 1, place), "none");
    EXPECT_EQ(picture(0, 1, place), "the width of a picture can't be 0");
    // The pixels wouldn't suffice here either; the message shows that the size is checked before
    // they are counted.
    EXPECT_EQ(picture(1, 16385, place), "the height of a picture can't be 16385");
    EXPECT_EQ(picture(2, 1, place), "the picture has not as many pixels as its size says");
    EXPECT_EQ(picture(1, 1, Value::Doubles{0, 0, 1}), "the picture has no place");
    // Four numbers are not enough, they must be finite too: NAN is refused like a missing one.
    EXPECT_EQ(picture(1, 1, Value::Doubles{0, 0, 1, NAN}), "the picture has no place");
    // Just the refusal counts here, not its wording.
    EXPECT_NE(errorOf({"sound", Bytes({1})}), "none");
    EXPECT_EQ(errorOf({"film", 1}), "it is neither a clip nor a picture nor a sound");
}

TEST(PackageFile, RefusesOtherFiles) {
    // The first two aren't compressed data at all; the others unpack well, but to a byte that is
    // no package.
    for (const Bytes& file :
         {Bytes(), Bytes({1, 2, 3}), compress(Bytes({9})), compress(Bytes({1}))}) {
        try {
            readPackage(file, "village.pack");
            // Leaves the test, so the files after one that was accepted aren't tried.
            FAIL();
        } catch (const DataError& error) {
            EXPECT_TRUE(std::string(error.what()).starts_with("village.pack: "));
        }
    }
}
