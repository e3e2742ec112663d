/*
 * Steers the settings screen of a television with the keys of the remote, and follows it by the
 * button that shines, the diary and the places of the nodes. The fixture has the screen up for a
 * second and the diary emptied before a test begins. The row runs b_music, b_sfx, b_info, b_clear,
 * and b_music shines first.
 */
#include "ShownScreen.h"

namespace {

struct SettingsTest : ShownScreen {
    SettingsTest() {
        showSettings();
        heard();
    }

    // Which button the remote would press, by its shine.
    std::string focus(const Node& holder) const {
        // Joins the names of all the shining buttons, so two at once would not pass for one.
        std::string names;
        for (const NodeRef& button : holder.children())
            if (const NodeRef shine = button->child("mc_selected"); shine && shine->visible)
                names += button->name;
        return names;
    }

    void keys(std::initializer_list<Key> all) {
        for (const Key each : all) key(each);
    }
};

} // namespace

TEST_F(SettingsTest, TheRemoteGoesThroughTheRow) {
    EXPECT_EQ(focus(*settings), "b_music");
    // Left at the first button and Up change nothing, so the first Select still meets b_music. In
    // the same way the last Right further down stays at b_clear.
    keys({Key::Left, Key::Up, Key::Select, Key::Right, Key::Select, Key::Select});
    EXPECT_EQ(heard(), "audioOff audioOff audioOn ");
    EXPECT_TRUE(!audio.musicOn() && audio.sfxOn());
    keys({Key::Right, Key::Right, Key::Right});
    EXPECT_EQ(focus(*settings), "b_clear");

    // The first Menu leaves the screen; the two keys after it must not be answered.
    keys({Key::Menu, Key::Menu, Key::Select});
    EXPECT_EQ(heard(), "back! ");
    EXPECT_EQ(focus(*settings), "");
}

TEST_F(SettingsTest, TheSwitchesShowWhatWasSwitchedElsewhere) {
    for (const bool music : {false, true}) {
        settings->leave();
        audio.setMusicOn(music);
        audio.setSfxOn(!music);
        shell.container->add(settings);
        wait(1);
        EXPECT_EQ(settings->b_music->currentFrame(), music ? 1 : 2);
        EXPECT_EQ(settings->b_sfx->currentFrame(), music ? 2 : 1);
    }
}

TEST_F(SettingsTest, ASwipePushesTheCredits) {
    keys({Key::Right, Key::Right, Key::Select});
    EXPECT_EQ(heard(), "homeInfo ");
    const NodeRef roll = settings->children().back();
    wait(1);
    EXPECT_NEAR(roll->y, 772 - 50, 0.1);
    // The row must not react behind the credits: the diary stays empty, and b_info shines again at
    // the end.
    keys({Key::Left, Key::Select});

    // How far the roll has gone down in a second, apart from its own rise.
    const auto pushedBy = [&](std::initializer_list<Key> presses) {
        const double before = roll->y;
        stage.setRealTime(stage.realTime() + 1 / 60.); // keys are read a frame after the last step
        keys(presses);
        wait(1);
        // The roll rises 50 units in the second waited; adding them leaves the push alone,
        // negative for upwards.
        return roll->y - before + 50;
    };
    const double up = pushedBy({Key::Up});
    EXPECT_LT(up, -shell.baseHeight / 10.);
    EXPECT_NEAR(pushedBy({Key::Down}), -up, 1);
    EXPECT_NEAR(pushedBy({Key::Up, Key::Up}), 2 * up, 20) << "a quick second press counts in full";
    const double pushed = roll->y;
    // A second after the last keys the push has died out, and only the rise of 50 is left.
    wait(1);
    EXPECT_NEAR(roll->y, pushed - 50, 0.1);

    key(Key::Menu);
    EXPECT_FALSE(roll->stage());
    EXPECT_EQ(focus(*settings), "b_info");
    EXPECT_EQ(heard(), "");
}

TEST_F(SettingsTest, FiguresKeepTheirPaceAndMakeWayForTheCredits) {
    const auto framesInASecond = [this](const NodeRef& node) {
        const auto& clip = dynamic_cast<Clip&>(*node);
        // The difference is right only if the clip doesn't start over within the second.
        const int before = clip.currentFrame();
        wait(1);
        return clip.currentFrame() - before;
    };
    const NodeRef figures = find("backdrop/figures");
    EXPECT_EQ(framesInASecond(figures), 30);
    keys({Key::Right, Key::Right, Key::Select});
    wait(0.1);
    EXPECT_EQ(framesInASecond(settings->children().back()), 30);
    EXPECT_FALSE(figures->visible);
    key(Key::Menu);
    EXPECT_TRUE(figures->visible);
}

TEST_F(SettingsTest, WhoeverBeginsAnewMustMoveToTheAnswer) {
    keys({Key::Right, Key::Right, Key::Right, Key::Select});
    const NodeRef question = settings->clearAlert->children().front();
    EXPECT_EQ(settings->children().back(), settings->clearAlert);
    // Right below the question, so that the overlay darkens the screen but not the question.
    EXPECT_EQ(settings->children().end()[-2], shell.darkOverlay);
    EXPECT_EQ(focus(*question), "b_cancel");
    key(Key::Select);
    EXPECT_EQ(heard(), "homeClear homeClearCancel ");
    // Menu closes the question too, but without the sound of b_cancel. Opened again, it must begin
    // at b_cancel, although Left had moved away from it.
    keys({Key::Select, Key::Left, Key::Menu, Key::Select});
    EXPECT_EQ(heard(), "homeClear homeClear ");
    EXPECT_EQ(focus(*question), "b_cancel");

    keys({Key::Left, Key::Select, Key::Select, Key::Menu});
    EXPECT_EQ(heard(), "clear! homeClearConfirm ") << "and no more until all is done";
    wait(0.1);
    // With true the question and the overlay leave the stage at once, with no wait before the
    // check.
    settings->quitClearAlert(true);
    EXPECT_FALSE(question->stage() || shell.darkOverlay->stage());
    wait(0.3);
    EXPECT_EQ(shell.darkOverlay->alpha, 0);
    key(Key::Menu);
    EXPECT_EQ(heard(), "back! ");
}
