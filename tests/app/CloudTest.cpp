/*
 * Checks how the local record and the copy in the cloud are brought together: which one wins at
 * the start, what happens to a copy that is refused, and what saving and clearing leave behind
 * when the service fails. The tests fill and read the cloud through service(), apart from the
 * game, and the two meet in the phone's storage folder. The first tests call Progress directly;
 * the later ones launch the game, save or clear, and wait a moment before they look at the cloud.
 */
#include "InstalledGame.h"

#include "app/Timestamp.h"
#include "data/Amf3.h"
#include "device/Files.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

struct CloudTest : InstalledGame {
    GameServices service() { // as it is between two launches
        GameServices services(GameServices::Kind::GooglePlayGames, phone.storageDirectory,
                              [](const std::function<void()>& call) { call(); });
        services.start({{GameServices::Kind::GooglePlayGames, "", true}}, [] {}, {});
        return services;
    }

    void keepInCloud(const Value& copy) {
        // One object signs in and another saves, so the signing in has to last from one to the
        // next. The name of the saved game must be the one that inCloud() opens.
        service().signIn([] {}, {});
        service().save({"Tovarin", "", writeAmf3(copy)}, [] {}, {});
    }

    Value inCloud() { // undefined when there is no saved game
        Value copy;
        // The copy is returned right after this call, which works because the service here runs
        // its calls at once.
        service().open(
            "Tovarin", [&](const SavedGame& game) { copy = readAmf3(game.data); },
            [](const std::string&) {});
        return copy;
    }
};

// A later moment than that of the local record makes the copy the newer one, so the tests move it
// an hour forwards or back.
Value copyOf(std::vector<Value::Entry> entries, std::chrono::system_clock::time_point saved) {
    entries.emplace_back("timestamp", writeTimestamp(saved));
    return Value::object(entries);
}

} // namespace

TEST_F(CloudTest, ANewerCopyIsAdoptedWithinItsBounds) {
    constexpr std::uint32_t numLevels = 47;
    const auto now = std::chrono::system_clock::now();
    const ProgressRecord local{.level = 3, .levelIntro = 2, .extra = 1};
    // The values contradict each other on purpose. At level 12 of 47 there can be no ending, so
    // end and ending fall to 0; levelIntro comes down from 30 to the level, and extraViewed from 8
    // to the 3 of extra.
    const std::vector<Value::Entry> wild{{"level", 12}, {"levelIntro", 30}, {"end", 2},
                                         {"extra", 3},  {"extraViewed", 8}, {"ending", 4}};
    // Level 99 is brought down to 46, the last index of 47 levels, and there the end and the
    // ending may stay.
    const std::vector<Value::Entry> far{{"level", 99}, {"end", 1}, {"ending", 4}};
    const ProgressRecord tamed{.level = 12, .levelIntro = 12, .extra = 3, .extraViewed = 3};

    struct Case {
        const char* what;
        Value copy;
        bool hasFile;
        ProgressRecord after;
    };
    // Without a local file even an older copy is taken, and so is one whose timestamp can't be
    // read. A copy with no timestamp at all is refused even then.
    const Case cases[] = {
        {"newer", copyOf(wild, now + 1h), true, tamed},
        {"older", copyOf(wild, now - 1h), true, local},
        {"older, but nothing here", copyOf(wild, now - 1h), false, tamed},
        {"after an ending", copyOf(far, now + 1h), true, {.level = 46, .end = 1, .ending = 4}},
        {"no timestamp", Value::object(wild), false, {}},
        {"no moment, nothing here",
         Value::object({{"level", 5}, {"timestamp", "soon"}}),
         false,
         {.level = 5}},
        {"no moment", Value::object({{"level", 5}, {"timestamp", "soon"}}), true, local},
        {"no object", "level 12", false, {}},
        {"no copy", {}, true, local},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.what);
        installAfresh();
        if (expected.hasFile) remember(local);
        EndingStateManager endings(2);
        Progress progress(phone.storageDirectory, endings);
        // The number of levels has to be known before adopt() can hold a copy to it.
        progress.loadState(numLevels);
        progress.adopt(expected.copy);
        EXPECT_EQ(progress.record(), expected.after);
        EXPECT_EQ(endings.encodeState(), expected.after.ending);
        // Adopting changes the state in memory only: where there was no file, there is none
        // afterwards.
        EXPECT_EQ(ProgressFile(phone.storageDirectory).read().has_value(), expected.hasFile);
    }
}

TEST_F(CloudTest, ARefusedCopyIsKeptOnceWhenItHasMoreThanTheRecord) {
    // Older than the record just written, so all these copies are refused.
    const auto earlier = std::chrono::system_clock::now() - 1h;
    remember({.level = 3, .extra = 0b11});
    EndingStateManager endings(2);
    Progress progress(phone.storageDirectory, endings);
    progress.loadState(47);
    // Against level 3 with two extras, the first two copies have nothing more and leave no file.
    // Level 12, level 4 and a third extra are each more in one respect, though they have less in
    // another.
    const ProgressRecord same{.level = 3, .extra = 0b11}, less{.level = 2, .extra = 0b1},
        levels{.level = 12}, fewerLevels{.level = 4}, extras{.level = 1, .extra = 0b111};
    // The copy with level 12 comes twice but is kept once. Level 4 is kept even though a copy with
    // level 12 is there already.
    for (const ProgressRecord& copy : {same, less, levels, fewerLevels, levels, extras})
        EXPECT_FALSE(progress.adopt(copyOf(copy.toObject().object()->entries, earlier)));

    std::vector<ProgressRecord> kept;
    // The kept files are numbered from 1 without gaps, so the first that can't be read ends the
    // list.
    while (const auto next = RecordFile(phone.storageDirectory,
                                        "tvn_st.dat.cloud" + std::to_string(kept.size() + 1))
                                 .read())
        kept.push_back(ProgressRecord::fromObject(*next));
    EXPECT_EQ(kept, (std::vector{levels, fewerLevels, extras}));
}

TEST_F(CloudTest, AKeptCopyOnlyNeedsRenaming) {
    const auto now = std::chrono::system_clock::now();
    // Older than the record of level 1, so the launch refuses it and sets it aside as the first
    // kept copy.
    keepInCloud(copyOf({{"level", 2}}, now - 1h));
    startAtHome({.level = 1});
    keepInCloud(copyOf({{"level", 1}}, now + 1h)); // he has played on before he misses anything
    // The rename replaces the record. Level 2 must then hold against the cloud's copy, although
    // that one bears a later moment.
    fs::rename(phone.storageDirectory / "tvn_st.dat.cloud1", phone.storageDirectory / "tvn_st.dat");
    start();
    ASSERT_TRUE(arriveAt("home"));
    EXPECT_EQ(flow().indexLevelPlaying, 2u);
}

TEST_F(CloudTest, TheStartTakesUpWhatTheCloudKeeps) {
    keepInCloud(copyOf({{"level", 2}, {"end", 1}}, std::chrono::system_clock::now() + 1h));
    remember({.level = 1});
    start();
    ASSERT_TRUE(arriveAt("home"));
    EXPECT_EQ(flow().indexLevelPlaying, 2u);
    // The adopted state is not written until something is saved.
    EXPECT_EQ(remembered().level, 1u);

    // The save names only the extra; level and end come from the copy that was adopted at the
    // start.
    game->saveState({.extra = 1});
    wait(0.1);
    EXPECT_EQ(remembered(), ProgressRecord({.level = 2, .levelIntro = 0, .end = 1, .extra = 1}));
    EXPECT_EQ(ProgressRecord::fromObject(inCloud()), remembered());
    EXPECT_TRUE(readTimestamp(*inCloud()["timestamp"].text()));
}

TEST_F(CloudTest, ASavedGameThatCannotBeReadIsNeitherTakenNorOverwritten) {
    struct Case {
        const char* trouble;
        double arrival;
    };
    // A trouble that is reported lets the home screen come after 3.5 seconds; one without such a
    // word holds it up until 6.5.
    const Case cases[] = {
        {"open broken", 3.5}, {"open", 6.5}, {"list offline", 3.5}, {"list", 6.5}};
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.trouble);
        installAfresh();
        // The copy goes in before the trouble is set, so it is whole, and only the game fails to
        // read it.
        keepInCloud(copyOf({{"level", 2}}, std::chrono::system_clock::now() + 1h));
        set(std::string("trouble ") + expected.trouble);
        remember({.level = 1});
        start();
        ASSERT_TRUE(arriveAt("home"));
        EXPECT_NEAR(stage->now(), expected.arrival, 0.1);
        EXPECT_EQ(flow().indexLevelPlaying, 1u);

        game->saveState({.level = 1});
        wait(0.1);
        // The game has not seen this copy, so an ordinary save must leave it alone. Only
        // clearState() may replace it.
        EXPECT_EQ(inCloud()["level"].number(), 2);
        game->clearState();
        wait(0.1);
        EXPECT_EQ(inCloud()["level"].number(7), 0) << "unless the player gives it up";
    }
}

TEST_F(CloudTest, ARecordThatCannotBeReadJustNowIsThereAgainAtTheNextLaunch) {
    remember({.level = 2});
    const fs::path record = phone.storageDirectory / "tvn_st.dat", drive = folder / "drive";
    fs::rename(record, folder / "away");
    // The link points to nothing yet, so the record has a name but can't be read. When the old
    // file comes to the drive, the same name leads to it again.
    fs::create_symlink(drive, record);
    keepInCloud(Value::object({{"level", 2}})); // without a timestamp, it is never taken

    start();
    ASSERT_TRUE(arriveAt("home"));
    game->saveState({.level = 1});
    wait(0.1);
    fs::rename(folder / "away", drive);
    // Had the save replaced the link with a file of its own, level 1 would be found here.
    EXPECT_EQ(remembered().level, 2u);
    EXPECT_EQ(inCloud()["level"].number(), 2) << "which the next launch would take for newer";
}

TEST_F(CloudTest, ASaveThatTheCloudDoesNotTakeIsMadeUpForByTheNext) {
    for (const char* trouble : {"create offline", "create", "save offline", "save"}) {
        SCOPED_TRACE(trouble);
        installAfresh();
        set(std::string("trouble ") + trouble);
        startAtHome({.level = 1});
        game->saveState({.level = 2});
        wait(0.1);
        EXPECT_EQ(remembered().level, 2u);

        // An empty installation file takes the trouble away for the next launch.
        replaceFile(phone.installDirectory / "installation", Bytes());
        startAtHome(remembered());
        // The save brings nothing new, and still the cloud gets the whole record that it missed.
        game->saveState({});
        wait(0.1);
        EXPECT_EQ(ProgressRecord::fromObject(inCloud()), remembered());
    }
}

TEST_F(CloudTest, ANewBeginningLeavesNothingInTheCloud) {
    startAtHome({.level = 1});
    game->clearState();
    wait(0.1);
    EXPECT_EQ(ProgressRecord::fromObject(inCloud()), ProgressRecord()) << "created with the reset";
    game->saveState({.level = 1});
    // No wait between the two: the save that has just begun must not bring the game back after it
    // is deleted.
    game->clearState();
    wait(0.1);
    EXPECT_TRUE(inCloud().isUndefined());
    // A deleted game can be created again.
    game->saveState({.level = 1});
    wait(0.1);
    EXPECT_EQ(inCloud()["level"].number(), 1);

    set("trouble delete forbidden");
    startAtHome({.level = 1});
    game->clearState();
    wait(0.1);
    EXPECT_EQ(inCloud()["level"].number(7), 0) << "what can't be deleted is overwritten";
}

TEST_F(CloudTest, WhoRefusesToSignInIsNotAskedAgainUntilHeBeginsAnew) {
    const auto showsAchievements = [&] { return stage->registry.flag("AndroidGSLogOn"); };
    set("trouble \"sign in\" refused");
    startAtHome({.level = 1});
    EXPECT_FALSE(showsAchievements());

    // The service would accept now, yet the flag stays off, because the refusal is remembered
    // across launches.
    replaceFile(phone.installDirectory / "installation", Bytes());
    startAtHome({.level = 1});
    EXPECT_FALSE(showsAchievements());
    // Clearing forgets the refusal, but the question comes only with the next launch.
    game->clearState();
    startAtHome({.level = 1});
    EXPECT_TRUE(showsAchievements());
    startAtHome({.level = 1});
    EXPECT_TRUE(showsAchievements()) << "he is signed in already";
}
