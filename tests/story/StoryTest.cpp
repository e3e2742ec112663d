/*
 * Plays the game through in one test, from the splash to both endings. Expert wins the levels,
 * Attendant notes the sounds and Logbook catches what goes to std::cerr. After each ending the
 * home screen must be tidy, and the stored progress, the achievements and the log are judged last.
 */
#include "story/Attendant.h"
#include "story/Expert.h"

#include <gtest/gtest.h>

#include <iostream>
#include <regex>
#include <sstream>

namespace {

// Keeps what the game writes into its log.
class Logbook {
public:
    // The console's buffer must go back before log is destroyed, or std::cerr would write into a
    // dead one.
    ~Logbook() { std::cerr.rdbuf(console); }

    std::string failures() const {
        std::istringstream lines(log.str());
        std::string failures;
        for (std::string line; std::getline(lines, line);)
            if (std::regex_search(line, std::regex("Can't|[Ee]rr|Too many|Warning|TIMEOUT")))
                failures += line + '\n';
        return failures;
    }

private:
    // Declared before console, whose initialiser puts log's buffer into std::cerr and keeps the
    // old one that rdbuf returns.
    std::ostringstream log;
    std::streambuf* const console = std::cerr.rdbuf(log.rdbuf());
};

struct StoryTest : testing::Test {
    StoryTest() { attendant->classes = &rehearsal.stage.classes; }

    Attendant* const attendant = new Attendant;
    Rehearsal rehearsal{std::unique_ptr<Speaker>(attendant)};
    Expert expert{rehearsal};

    const GameFlow& flow() { return rehearsal.game->gameFlow(); }

    bool arriveAtHome() {
        // homeScreen is tested first, because a home screen that is not there yet could equal a
        // current screen that is not there either.
        const bool there = rehearsal.waitUntil(
            [&] { return flow().homeScreen && flow().currentScreen() == flow().homeScreen; });
        rehearsal.wait(2); // until it is bright
        return there;
    }

    void tapMiddle() {
        rehearsal.tap(640, 360);
        rehearsal.wait(2);
    }

    // Nothing of a level stays behind, and only the title music sounds.
    void expectTidyHome() {
        for (const std::string& name : rehearsal.stage.classes.names())
            EXPECT_FALSE(name.starts_with("Anm_")) << name;
        EXPECT_EQ(attendant->sounding(), Attendant::Names{"Mus_homeScreen"});
    }
};

} // namespace

TEST_F(StoryTest, LeadsFromTheSplashToBothEndings) {
    rehearsal.begin();
    ASSERT_TRUE(arriveAtHome());
    // Begun after the arrival, so messages from the start of the game do not count.
    const Logbook log;

    tapMiddle();
    // Levels count from 0, so this is the 47th; the indices 47 and 48 then stand for the two
    // endings.
    constexpr std::uint32_t last = 46;
    for (std::uint32_t level = 0; level <= last; ++level) {
        ASSERT_EQ(flow().indexLevelPlaying, level);
        ASSERT_TRUE(expert.winLevel(level == last ? 1 : 0)) << "level " << level + 1;
    }
    EXPECT_EQ(flow().indexLevelPlaying, last + 1);
    ASSERT_TRUE(arriveAtHome()) << "the first ending leads back";
    expectTidyHome();

    tapMiddle();
    rehearsal.drag({640, 360}, {1030, 360}, 0.5); // from the ending back to the last level
    rehearsal.wait(2);
    tapMiddle();
    ASSERT_TRUE(expert.winLevel(2));
    EXPECT_EQ(flow().indexLevelPlaying, last + 2);
    ASSERT_TRUE(arriveAtHome()) << "the second one does too";
    expectTidyHome();

    const ProgressRecord record = ProgressFile(rehearsal.storage).read().value();
    EXPECT_EQ(record.level, last);
    EXPECT_EQ(record.levelIntro, std::int32_t(last));
    EXPECT_EQ(record.end, 2u);
    // Fifteen extras, one bit for each: 32768 - 1 = 32767.
    EXPECT_EQ(record.extra, (1u << 15) - 1) << "all extras were on the way";
    const GameServices services(GameServices::Kind::GooglePlayGames, rehearsal.storage, {});
    for (const std::string number : {"01", "02", "03", "04", "05", "06", "07", "08", "09"})
        EXPECT_TRUE(services.unlocked().contains("tovarin-" + number)) << number;
    EXPECT_EQ(attendant->clashes, Attendant::Names{});
    EXPECT_EQ(log.failures(), "");
}
