/*
 * Checks which achievements reach the game service and under which names, and how signing in goes.
 * Some tests run the whole installed game and unlock through its registry; others build a
 * ServiceRoom, which has only the parts that deal with the service and runs its calls at once.
 * Both are judged by unlocked(), which opens the storage folder with a GameServices of its own and
 * so sees only what has been stored.
 */
#include "InstalledGame.h"

#include "device/Files.h"

namespace {

struct AchievementsTest : InstalledGame {
    using Kind = GameServices::Kind;
    using Names = std::set<std::string>;

    Names unlocked(Kind kind = Kind::GooglePlayGames) const {
        return GameServices(kind, phone.storageDirectory, {}).unlocked();
    }

    void unlock(const std::string& key) const {
        // The assertion leaves only this method, so a test goes on after it fails.
        const auto* const call = stage->registry.read<UnlockAchievement>("unlockAchievement");
        ASSERT_TRUE(call);
        (*call)(key);
    }
};

// What deals with the game service, without the game around it.
struct ServiceRoom {
    // The members are built in the order of their declaration, not of this list: the shell needs
    // the four before it, the achievements need the services and the shell, and the account needs
    // them all.
    ServiceRoom(Speaker& speaker, const std::filesystem::path& folder)
        : audio(stage.classes, speaker, stage.tweens)
        , services(GameServices::Kind::GooglePlayGames, folder,
                   [](const std::function<void()>& call) { call(); })
        , account(services, achievements, shell, folder) {}

    Stage stage{1136, 640};
    AudioController audio;
    SiriController remote;
    EndingStateManager endings{2};
    ProgressRecord record;
    GameShell shell{stage, audio, remote, endings, record};
    GameServices services;
    const Installation installation;
    Achievements achievements{services, installation, shell};
    Account account;
};

} // namespace

TEST_F(AchievementsTest, EachKeyReachesTheServiceByTheNameThatItKnows) {
    const char* const keys[] = {
        "levels_10",       "levels_20",           "levels_30",      "levels_40",
        "levels_all",      "levels_all_finals",   "extras_5",       "extras_10",
        "extras_all",      "extras_photo_viewed", "credits_viewed", "bus_kosmo",
        "goose_duck_free", "graveyard_wolf",      "lava_creature",  "spaceship_no_ammunition"};
    // This key gets no line in the settings and has to pass through unchanged for both kinds.
    Names plain{"unmapped"}, renamed{"unmapped"};
    for (const std::string key : keys) {
        set("achievement " + key + " id-" + key);
        plain.insert(key);
        renamed.insert("id-" + key);
    }
    // Both runs are read from the phone's folder below, where the two kinds of service must keep
    // their names apart.
    for (const Platform& platform : {phone, television}) {
        startAtHome({.level = 1}, platform);
        for (const std::string& key : plain) unlock(key);
    }
    EXPECT_EQ(unlocked(Kind::GooglePlayGames), renamed);
    EXPECT_EQ(unlocked(Kind::GameCenter), plain);
}

TEST_F(AchievementsTest, ADamagedFileOfTheServiceIsKept) {
    startAtHome();
    unlock("levels_10");
    const auto file = phone.storageDirectory / "services.dat";
    // One byte less is enough to spoil the file. The spoiled bytes are read before the next start,
    // to be compared with what is set aside.
    std::filesystem::resize_file(file, std::filesystem::file_size(file) - 1);
    const Bytes damaged = readFile(file);
    startAtHome();
    unlock("levels_20");
    EXPECT_EQ(unlocked(), Names{"levels_20"});
    EXPECT_TRUE(std::ranges::equal(readFile(file.string() + ".damaged1"), damaged));
}

TEST_F(AchievementsTest, GoingOnEarnsTheLevelsBehind) {
    struct Case {
        std::uint32_t position, end, first, second; // the last two are the endings' states
        Names earned;
    };
    // Each row expects all steps up to its position, not just the latest: 29 earns both 10 and 20.
    // With 47 levels, position 47 doesn't earn "all" yet, but 48 does.
    const Case cases[] = {
        {9, 0, 0, 0, {}},
        {10, 0, 0, 0, {"10"}},
        {29, 2, 2, 2, {"10", "20"}},
        {40, 0, 0, 0, {"10", "20", "30", "40"}},
        {47, 0, 1, 0, {"10", "20", "30", "40"}},
        {48, 1, 2, 1, {"10", "20", "30", "40", "all"}},
        {49, 2, 2, 2, {"10", "20", "30", "40", "all", "all_finals"}},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.position);
        // Without this, the achievements of the row before would still be stored.
        installAfresh();
        ServiceRoom room(*speaker, phone.storageDirectory);
        room.endings.setEnding(0, expected.first);
        room.endings.setEnding(1, expected.second);
        room.record.end = expected.end;
        room.shell.numLevels = 47;
        room.services.start({{}}, [] {}, {});
        room.achievements.levelAchievement(expected.position);
        Names keys;
        for (const std::string& levels : expected.earned) keys.insert("levels_" + levels);
        EXPECT_EQ(unlocked(), keys);
    }
}

TEST_F(AchievementsTest, AServiceWithoutThemIsNotAskedForAny) {
    set("trouble achievements");
    startAtHome({.level = 1});
    EXPECT_FALSE(stage->registry.read<UnlockAchievement>("unlockAchievement"));
    EXPECT_FALSE(stage->registry.flag("AndroidGSLogOn"));
}

TEST_F(AchievementsTest, WhoHasNoPlayServicesIsToldAndIsAskedToSignInWhenHeHasThem) {
    ServiceRoom room(*speaker, phone.storageDirectory);
    std::string told;
    room.services.tell = [&](const std::string& text) { told = text; };
    room.services.troubles["play services"] = "Please update them.";
    std::vector<bool> signedIn;
    const auto done = [&](bool is) { signedIn.push_back(is); };
    room.account.start("", done);
    EXPECT_EQ(told, "Please update them.");

    room.services.troubles.clear();
    room.account.start("", done);
    // Each start answers once and before it returns: no at first, then yes when the trouble is
    // gone.
    EXPECT_EQ(signedIn, (std::vector{false, true}));
}
