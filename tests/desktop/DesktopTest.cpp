// The program as a player starts it. The test knows only what he could: the picture in the window,
// the log and the files in his home folder.

#include "desktop/Landmark.h"
#include "desktop/VirtualScreen.h"
#include "desktop/WaitUntil.h"

#include <gtest/gtest.h>

#include <deque>
#include <unistd.h>

namespace {

// The title screen has its button here, and the map the level at which the player is.
constexpr Point middle{640, 360};

struct DesktopTest : testing::Test {
    // The player has just got to the second level, `house`: the first has a long intro.
    DesktopTest() {
        std::filesystem::create_directories(storage);
        ProgressFile(storage).write({.level = 1, .levelIntro = 0});
    }

    ~DesktopTest() override {
        if (HasFailure())
            for (const Process& game : games) std::cout << "A game's log:\n" << game.output();
        games.clear();
        std::filesystem::remove_all(home);
    }

    // It keeps off the loudspeakers, and has no message bus started that would stay behind.
    Process& start(std::vector<std::string> words = {}) {
        words.insert(words.begin(), PROGRAM);
        const std::vector<std::string> environment = {
            "HOME=" + home.string(), "DISPLAY=" + screen.name(), "ALSOFT_DRIVERS=null",
            "DBUS_SESSION_BUS_ADDRESS=disabled:"};
        return games.emplace_back(words, environment);
    }

    bool shows(const Landmark& landmark) const { return landmark.isIn(screen.look()); }

    static bool findsLevel(const Process& game, int number) {
        waitUntil([&] { return game.said("the player is at level"); });
        return game.said("the player is at level " + std::to_string(number) + "\n");
    }

    static std::optional<int> endOf(Process& game) {
        waitUntil([&] { return game.exitCode().has_value(); });
        return game.exitCode();
    }

    VirtualScreen screen;
    const std::filesystem::path home =
        testing::TempDir() + "tovarin-home-" + std::to_string(::getpid());
    const std::filesystem::path storage = home / ".local/share/tovarin";
    std::deque<Process> games;
    Rehearsal rehearsal;
};

} // namespace

TEST_F(DesktopTest, ALevelThatIsWonWithTheMouseStaysWon) {
    rehearsal.beginInLevel("house");
    const Landmark play(rehearsal, "ButtonPlay");
    rehearsal.levelPlayer().androidPause();
    const Landmark resume(rehearsal, "b_resume");

    Process& game = start();
    ASSERT_TRUE(findsLevel(game, 2)) << "starting with the progress in the home folder";
    ASSERT_TRUE(waitUntil([&] { return game.said("loadLevel"); }, [&] { screen.click(middle); }))
        << "clicking through the title and the map";

    Process& second = start();
    ASSERT_EQ(endOf(second), 1) << "refusing a second window";
    EXPECT_TRUE(second.said("already running"));

    ASSERT_TRUE(waitUntil([&] { return shows(play); })) << "watching the intro";
    screen.drag({300, 300}, {950, 300}); // the door goes behind the key
    screen.click(play.place());
    ASSERT_TRUE(waitUntil([&] { return game.said("bridge"); })) << "winning, and on to `bridge`";

    screen.switchAway();
    ASSERT_TRUE(waitUntil([&] { return shows(resume); })) << "switching away";
    screen.switchBack();
    // Again and again, for a window ignores a click that comes together with the focus.
    ASSERT_TRUE(waitUntil([&] { return !shows(resume); }, [&] { screen.click(resume.place()); }))
        << "switching back";

    screen.closeWindow();
    ASSERT_EQ(endOf(game), 0) << "closing the window";
    EXPECT_TRUE(findsLevel(start(), 3)) << "starting again";
}

TEST_F(DesktopTest, TheKeysOfATelevisionLeadIntoALevel) {
    rehearsal.beginInLevel("house", {"tvOS", false});
    const Landmark play(rehearsal, "ButtonPlayTV");

    const Process& game = start({"--tv"});
    ASSERT_TRUE(waitUntil([&] { return game.said("loadLevel"); }, [&] { screen.pressReturn(); }))
        << "pressing through the title and the map";
    ASSERT_TRUE(waitUntil([&] { return shows(play); })) << "watching the intro";
    EXPECT_FALSE(game.said("The saved game is written")) << "only a phone has a copy in the cloud";
}
