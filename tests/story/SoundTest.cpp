// What a player hears of the whole game, and when he hears nothing.
#include "audio/Audio.h"
#include "device/Files.h"
#include "story/Attendant.h"
#include "story/Expert.h"

#include <gtest/gtest.h>

namespace {

// One spot for both names: which button a tap meets there depends on what is showing.
constexpr Point playButton{1200, 655}, rewindButton = playButton;

struct SoundTest : testing::Test {
    // The stage exists only once rehearsal is built, so the attendant gets its classes here and
    // not when it is made.
    SoundTest() { attendant->classes = &rehearsal.stage.classes; }

    void tap(Point at) { rehearsal.tap(at.x, at.y); }
    void pressBackKey() { rehearsal.stage.key(Key::Back, true); }

    bool tapeRuns() {
        return rehearsal.waitUntil([&] { return attendant->sounding().contains("tape"); });
    }

    // What was heard before the call is cleared first, so the result covers just these seconds,
    // whatever is still sounding from earlier.
    Attendant::Names heardWithin(double seconds) {
        attendant->heard.clear();
        rehearsal.wait(seconds);
        return attendant->heard;
    }

    // The pause layer, opened in the middle of a tape, holds the music until the player resumes.
    void expectSilencedTape(const std::string& music) {
        // An ASSERT that fails here leaves this helper, not the test that called it. The next
        // comparison wants the exact set: for five seconds nothing but the pause sound may start.
        // After the second press the music must be the sole sound left.
        ASSERT_TRUE(tapeRuns());
        pressBackKey();
        EXPECT_EQ(heardWithin(5), Attendant::Names{"SFX_gamePause"});
        pressBackKey();
        rehearsal.wait(3);
        EXPECT_EQ(attendant->sounding(), Attendant::Names{music});
    }

    // Rehearsal's unique_ptr owns the attendant, and this pointer is for asking it. It must be
    // declared before rehearsal, whose initialiser uses it.
    Attendant* const attendant = new Attendant;
    Rehearsal rehearsal{std::unique_ptr<Speaker>(attendant)};
    SlideArranger arranger{rehearsal};
};

// Whether the effect or the track that a command of a level's clips names is there.
bool findsItsSound(const Command& command, const std::string& codename, const ClassSpace& classes) {
    // An effect is looked up by its first argument with SFX_ before it. Commands that name neither
    // an effect nor music pass as found.
    if (command.name.find("FX") != std::string::npos)
        return classes.sound("SFX_" + command.arguments.at(0).textOr("")) != nullptr;
    if (!command.name.ends_with("Music")) return true;
    // A text names the track itself, while a number counts within the level: 2 in forest gives
    // Mus_forest_2. The track also counts as there when it exists just with the ending _off or
    // _syncoff.
    const Value& key = command.arguments.at(0);
    const std::string track =
        "Mus_" + key.textOr(codename + "_" + std::to_string(int(key.number())));
    return classes.sound(track) || classes.sound(track + "_off") ||
           classes.sound(track + "_syncoff");
}

} // namespace

TEST_F(SoundTest, ThePauseLayerSilencesARewind) {
    rehearsal.beginInLevel("forest");
    expectSilencedTape("Mus_danger");
}

TEST_F(SoundTest, ThePauseLayerHoldsTheMusicThatASkippedIntroStarts) {
    rehearsal.begin({.levelIntro = 0});
    rehearsal.wait(6);
    tap({640, 360});
    rehearsal.wait(3);
    tap(rewindButton);
    expectSilencedTape("Mus_danger");
}

TEST_F(SoundTest, MusicThatIsSwitchedOffStaysOffThroughAQuickRetry) {
    rehearsal.beginInLevel("forest");
    ASSERT_TRUE(arranger.waitForSlides());
    pressBackKey();
    rehearsal.wait(1);
    tap({962, 360}); // music
    ASSERT_FALSE(Audio::controller->musicOn());
    tap({529, 360}); // retry
    // The retry needs a moment. The check of the mode makes sure that the silence is that of a
    // level being played, and not of a change of screens.
    rehearsal.wait(1);
    ASSERT_EQ(rehearsal.levelPlayer().playMode(), "playModePlay");
    EXPECT_FALSE(heardWithin(3).contains("Mus_danger"));
}

TEST_F(SoundTest, ALevelsMusicEndsWhenTheNextLevelIsMissing) {
    rehearsal.beginInLevel("forest");
    // No level has this name, so the game is expected to fall back to the menu, with the title
    // music alone.
    rehearsal.levelPlayer().play({.codename = "nowhere", .index = 3});
    rehearsal.wait(3);
    ASSERT_EQ(rehearsal.game->gameFlow().currentScreen(), rehearsal.game->gameFlow().menuScreen);
    EXPECT_EQ(attendant->sounding(), Attendant::Names{"Mus_homeScreen"});
}

TEST_F(SoundTest, TheMotherIsHeardToBreatheIn) {
    rehearsal.beginInLevel("ending1");
    EXPECT_TRUE(heardWithin(20).contains("SFX_motherSleep1"));
}

TEST(Packages, HaveEverySoundThatTheirCuesName) {
    const auto read = [](const std::filesystem::path& file) {
        return readPackage(readFile(file), file.string());
    };
    const auto assets = installDirectory() / "assets";
    ClassSpace classes;
    // Loaded before the walk and kept until its end, so that a level's cues may name sounds from
    // the common package.
    const Package common(read(assets / "common.pack"), classes);
    std::set<std::string> silent;
    for (const auto& file : std::filesystem::recursive_directory_iterator(assets)) {
        if (file.path().extension() != packageExtension) continue;
        const PackageContent content = read(file);
        // Has to live while the cues below are checked, since they look for the level's own sounds
        // in classes.
        const Package package(content, classes);
        const std::string codename = file.path().stem();
        for (const auto& [name, definition] : content.definitions)
            if (const auto* clip = std::get_if<std::shared_ptr<const Timeline>>(&definition))
                for (const Cue& cue : (*clip)->cues)
                    for (const Command& command : cue.commands)
                        if (!findsItsSound(command, codename, classes))
                            silent.insert(codename + ": " + command.arguments[0].textOr("a track"));
    }
    // Comparing with an empty set makes a failure list what is missing, with repeated entries
    // merged. A track given by number appears as "forest: a track".
    EXPECT_EQ(silent, std::set<std::string>{});
}
