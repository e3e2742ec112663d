#include "InstalledGame.h"

namespace {

struct AchievementsTest : InstalledGame {
    // All that has been unlocked, as the game service tells it to the player.
    std::string unlocked() {
        GameServices services(GameServices::Kind::GooglePlayGames,
                              phone.storageDirectory / "services.dat", {});
        std::string list;
        services.show = [&](const std::string& text) { list = text; };
        services.showAchievements();
        return list;
    }
};

// What deals with the game service, without the game around it.
struct ServiceRoom {
    ServiceRoom(Speaker& speaker, const std::filesystem::path& folder)
        : audio(stage.classes, speaker, stage.tweens)
        , services(GameServices::Kind::GooglePlayGames, folder / "services.dat",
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
    const Achievements achievements{services, installation, shell};
    Account account;
};

} // namespace

TEST_F(AchievementsTest, EachKeyReachesTheServiceByTheNameThatItKnows) {
    const char* const keys[] = {
        "levels_10",       "levels_20",           "levels_30",      "levels_40",
        "levels_all",      "levels_all_finals",   "extras_5",       "extras_10",
        "extras_all",      "extras_photo_viewed", "credits_viewed", "bus_kosmo",
        "goose_duck_free", "graveyard_wolf",      "lava_creature",  "spaceship_no_ammunition"};
    for (const Platform& platform : {phone, television}) {
        installAfresh();
        for (const char* key : keys)
            set(std::string("achievement ") + key + " id-" + key + " \"The title\"");
        remember({.level = 1});
        start(platform);
        ASSERT_TRUE(arriveAt("home"));
        const auto* unlock = stage->registry.read<UnlockAchievement>("unlockAchievement");
        ASSERT_TRUE(unlock);
        std::set<std::string> expected{"unmapped"};
        (*unlock)("unmapped");
        for (const char* key : keys) {
            (*unlock)(key);
            expected.insert(platform.android ? std::string("id-") + key : key);
        }
        std::string list = "Achievements:";
        for (const std::string& identifier : expected) list += "\n" + identifier;
        EXPECT_EQ(unlocked(), list);
    }
}

TEST_F(AchievementsTest, GoingOnEarnsTheLevelsBehind) {
    struct Case {
        std::uint32_t position, end, first, second; // the last two are the endings' states
        const char* earned;
    };
    const Case cases[] = {
        {9, 0, 0, 0, ""},
        {10, 0, 0, 0, "\nlevels_10"},
        {29, 2, 2, 2, "\nlevels_10\nlevels_20"},
        {40, 0, 0, 0, "\nlevels_10\nlevels_20\nlevels_30\nlevels_40"},
        {47, 0, 1, 0, "\nlevels_10\nlevels_20\nlevels_30\nlevels_40"},
        {48, 1, 2, 1, "\nlevels_10\nlevels_20\nlevels_30\nlevels_40\nlevels_all"},
        {49, 2, 2, 2,
         "\nlevels_10\nlevels_20\nlevels_30\nlevels_40\nlevels_all\nlevels_all_finals"},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.position);
        installAfresh();
        ServiceRoom room(*speaker, phone.storageDirectory);
        room.endings.setEnding(0, expected.first);
        room.endings.setEnding(1, expected.second);
        room.record.end = expected.end;
        room.shell.numLevels = 47;
        room.services.start({{}}, [] {}, {});
        room.achievements.levelAchievement(expected.position);
        EXPECT_EQ(unlocked(), *expected.earned ? std::string("Achievements:") + expected.earned
                                               : "No achievements yet.");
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
    room.services.show = [&](const std::string& text) { told = text; };
    room.services.troubles["play services"] = "Please update them.";
    std::vector<bool> signedIn;
    const auto done = [&](bool is) { signedIn.push_back(is); };
    room.account.start("", done);
    EXPECT_EQ(told, "Please update them.");

    room.services.troubles.clear();
    room.account.start("", done);
    EXPECT_EQ(signedIn, (std::vector{false, true}));
}
