/*
 * Opens the list of achievements over the home screen and checks what it shows and that a tap or
 * the back key closes it, all through a Rehearsal without a screen.
 */
#include "device/Files.h"
#include "rehearsal/Rehearsal.h"

#include <gtest/gtest.h>

namespace {

struct AchievementListTest : testing::Test {
    Rehearsal rehearsal;

    const GameFlow& flow() const { return rehearsal.game->gameFlow(); }
    // The last child of the node that holds the current screen, so whatever lies above the screen.
    const Node& top() const { return *flow().currentScreen()->parent()->children().back(); }

    void openList() {
        (*rehearsal.stage.registry.read<std::function<void()>>("achievementsList"))();
        rehearsal.wait(1);
    }

    bool onlyHomeShows() {
        rehearsal.wait(2);
        return &top() == flow().homeScreen.get();
    }
};

} // namespace

TEST_F(AchievementListTest, ShowsWhatThePlayerHasUntilHeClosesIt) {
    rehearsal.begin();
    rehearsal.wait(6);
    (*rehearsal.stage.registry.read<UnlockAchievement>("unlockAchievement"))("bus_kosmo");
    openList();
    const auto achievements = Installation::read(installDirectory() / "installation").achievements;
    EXPECT_EQ(achievements.size(), 16u);
    for (const auto& [key, identifier] : achievements) {
        const NodeRef picture = top().child(key);
        ASSERT_TRUE(picture) << key;
        // Full opacity marks an achievement that the player has; the one unlocked above must be
        // the only one.
        EXPECT_EQ(picture->alpha == 1, key == "bus_kosmo") << key;
    }

    rehearsal.tap(640, 360);
    EXPECT_TRUE(onlyHomeShows()) << "the tap doesn't reach the play button behind it";
    openList();
    rehearsal.stage.key(Key::Back, true);
    EXPECT_TRUE(onlyHomeShows());
}
