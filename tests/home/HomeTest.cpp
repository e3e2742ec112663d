/*
 * Goes through the home screen by taps, keys and waiting, and checks two things: the state of
 * nodes found by their path, and the text from heard(), where sounds, achievements and callbacks
 * stand in the order they came. A comparison with heard() covers what came since the last call, so
 * several tests call it once just to drop what the preparation caused. Parts that move need a
 * wait() before they can be tapped.
 */
#include "ShownScreen.h"

#include "game/Game.h"

namespace {

struct HomeTest : ShownScreen {
    // The drop-down takes no taps on its way, so its buttons can be used only after this wait.
    void openSettings() {
        tap(*find("settings/b"));
        wait(0.6);
    }

    // What the screen shows over everything else.
    NodeRef layer() const { return shell.container->children().back(); }

    // Gives the label that stands exactly on the current frame, and an empty text between labels.
    // The node must be a Clip.
    std::string labelOf(const NodeRef& node) const {
        const auto clip = std::dynamic_pointer_cast<Clip>(node);
        for (const Label& label : clip->labels())
            if (label.frame == clip->currentFrame()) return label.name;
        return "";
    }
};

} // namespace

TEST_F(HomeTest, PlayIsPressedOnce) {
    showHome();
    EXPECT_EQ(heard(), "homeScreen ");
    tap(*find("b_play"));
    tap(*find("b_play"));
    EXPECT_EQ(heard(), "homePlay play! ");

    // Leaving and coming back makes the button ready for one more press, but homeScreen must not
    // be noted again.
    home->leave();
    shell.container->add(home);
    tap(*find("b_play"));
    EXPECT_EQ(heard(), "homePlay play! ") << "and the music went on";
}

TEST_F(HomeTest, ADropDownCannotBePressedOnItsWay) {
    showHome();
    heard();
    const auto settings = std::dynamic_pointer_cast<Clip>(find("settings"));
    tap(*find("settings/b"));
    // 13 frames at 30 a second are 0.43 seconds, all of them before the drop-down is open. A tap
    // that counted would add a word to the diary.
    for (int i = 0; i < 13; ++i) {
        frames(1, 0);
        tap(*find("settings/b")); // nor can what comes out from behind it
    }
    EXPECT_EQ(heard(), "homeSettingsOpen ");
    wait(0.5);
    EXPECT_EQ(settings->currentFrame(), 16);

    // Music off, effects off, music on again: the two switches must not influence each other.
    tap(*find("settings/b_mus"));
    tap(*find("settings/b_sfx"));
    tap(*find("settings/b_mus"));
    EXPECT_EQ(heard(), "audioOff audioOff audioOn ");
    EXPECT_TRUE(audio.musicOn() && !audio.sfxOn());

    // The closing is noted even though the effects are switched off by now.
    tap(*find("settings/b"));
    wait(0.5);
    EXPECT_EQ(heard(), "homeSettingsClose ");
    EXPECT_EQ(settings->currentFrame(), 1);
}

TEST_F(HomeTest, TheSwitchesShowWhatWasSwitchedElsewhere) {
    showHome();
    for (const bool music : {false, true}) {
        // The switches are changed while the screen is away, so it has to read them anew when it
        // comes back. Frame 1 of onOff means on, frame 2 off.
        home->leave();
        audio.setMusicOn(music);
        audio.setSfxOn(!music);
        shell.container->add(home);
        openSettings();
        EXPECT_EQ(find("settings/b_mus")->child<Clip>("onOff")->currentFrame(), music ? 1 : 2);
        EXPECT_EQ(find("settings/b_sfx")->child<Clip>("onOff")->currentFrame(), music ? 2 : 1);
    }
}

TEST_F(HomeTest, ALinkOpensItsPageIfItHasOne) {
    showHome();
    heard();
    tap(*find("social/b"));
    wait(0.6);
    EXPECT_EQ(heard(), "homeSocialOpen ");
    // showHome() sets no address for social/b_fb, so a tap on it is silent, and its brightness
    // differs from the 1 of the others.
    for (const auto& [link, page] :
         {std::pair{"social/b_twi", "news "}, {"social/b_fb", ""}, {"social/b_yt", "trailer "}}) {
        tap(*find(link));
        EXPECT_EQ(heard(), page);
        EXPECT_EQ(find(link)->brightness == 1, *page != 0) << link;
    }
    tap(*find("social/b"));
    EXPECT_EQ(heard(), "homeSocialClose ") << "it stayed open";
}

TEST_F(HomeTest, TheAchievementsAreOfferedToWhoeverIsSignedIn) {
    showHome();
    stage.registry.write("achievementsList", std::function<void()>([this] { diary += "list! "; }));
    for (const bool signedIn : {false, true, false}) {
        stage.registry.write("AndroidGSLogOn", signedIn);
        tap(*find("social/b"));
        wait(0.6);
        heard();
        // Tapped when signed out too: the node can still be found then, but must not answer.
        tap(*find("social/b_gs"));
        EXPECT_EQ(heard(), signedIn ? "homeInfo list! " : "");
        // The last button is b_gs when signed in and b_yt otherwise, and the background has to end
        // about 165 below it. The third round checks that it shrinks again.
        const NodeRef last = find(signedIn ? "social/b_gs" : "social/b_yt");
        EXPECT_NEAR(find("social/blind")->bounds().bottom(), last->y + 165, 5) << "no empty place";
        tap(*find("social/b"));
        wait(0.6);
    }
}

TEST_F(HomeTest, TheDropDownsKeepToTheEdgesOfTheScreen) {
    for (const double beside : {0, 200, -283}) {
        // The container is drawn at half size, so beside units of its own are half as many on the
        // stage. With 200 the drop-downs move outwards, to -119 and 2391; with -283 they move
        // inwards, to 364 and 1908.
        shell.container->x = beside / 2;
        showHome();
        EXPECT_EQ(find("settings")->x, 81 - beside);
        EXPECT_EQ(find("social")->x, 2272 + beside - 81);
        home->leave();
    }
}

TEST_F(HomeTest, TheCreditsRiseWithoutAnEnd) {
    showHome();
    const double begin = find("title")->y;
    openSettings();
    heard();
    tap(*find("settings/b_info"));
    EXPECT_EQ(heard(), "credits_viewed homeInfo ");
    const NodeRef roll = find("title")->parent()->children().end()[-2];
    const NodeRef version = roll->child("version")->children().front();
    // showHome() sets 1.0-beta2 and the screen puts v. before it. With one child for each
    // character that makes 11.
    const std::string text = "v.1.0-beta2";
    EXPECT_EQ(version->children().size(), text.size());
    for (const char letter : text) EXPECT_TRUE(stage.classes.has(std::string("letter/") + letter));
    // The way after which the roll comes round again: from where the title began to the roll's
    // bottom, and 1280 more.
    const double period = roll->bounds().bottom() - begin + 1280;

    wait(2);
    EXPECT_NEAR(roll->y, begin - 100, 0.1);
    double title = find("title")->y;
    // At 50 units a second a round takes period / 50 seconds, with 30 frames in each.
    for (int frame = 0; frame < period / 50 * 30; ++frame) {
        frames(1, 0);
        const double way = std::exchange(title, find("title")->y) - title;
        const double shown = std::remainder(way, period); // what jumps a whole period can't be seen
        EXPECT_NEAR(shown, 50. / 30, 0.01);
    }
    // The loop ends with a whole frame, so up to one step of 1.67 units may be left over.
    EXPECT_NEAR(roll->y, begin - 100, 2);
    EXPECT_EQ(title, roll->y);

    key(Key::Back);
    EXPECT_EQ(heard(), "back ");
    EXPECT_EQ(find("title")->y, begin);
    EXPECT_TRUE(find("b_play")->visible);
    key(Key::Back);
    EXPECT_EQ(heard(), "") << "the key is the system's again";
    tap(*find("b_play"));
    EXPECT_EQ(heard(), "homePlay play! ") << "though the screen is still getting brighter";
}

TEST_F(HomeTest, TheCreditsCoastAfterTheyWereDragged) {
    showHome();
    openSettings();
    tap(*find("settings/b_info"));
    const NodeRef roll = home->children().end()[-2];
    frames(1, 0.033);
    const double begin = roll->y;

    point(PointerAction::Press, {1136, 900});
    // 50 up and twice 10 down make 870 - 900 = -30. The roll must not add its own rise while it is
    // held.
    for (const double y : {850, 860, 870}) {
        point(PointerAction::Move, {1136, y});
        frames(1, 0.033);
    }
    EXPECT_NEAR(roll->y, begin - 30, 0.001);
    point(PointerAction::Release, {1136, 870});

    // Starts at -1 because the frame that ends the loop moves by the rise alone, 50 * 0.033 =
    // 1.65, and must not count as coasting: 20 rounds give 19.
    int coasting = -1;
    for (double before = begin, moved = 0; std::abs(moved + 1.65) > 0.001; ++coasting) {
        before = roll->y;
        frames(1, 0.033);
        moved = roll->y - before;
        if (coasting < 0) {
            // 10 * 20 / 33 is 6.06 downwards; less the rise of 1.65 that leaves 4.41.
            EXPECT_NEAR(moved, 10 * 20 / 33. - 1.65, 0.001);
        }
    }
    EXPECT_EQ(coasting, 19);

    point(PointerAction::Press, {1136, 900});
    point(PointerAction::Move, {1136, 700});
    frames(1, 0.033);
    // No frame passes between these events, so the press must end the coasting before it has moved
    // anything.
    for (const auto action : {PointerAction::Release, PointerAction::Press, PointerAction::Release})
        point(action, {1136, 700});
    const double stopped = roll->y;
    frames(1, 0.033);
    EXPECT_NEAR(roll->y, stopped - 1.65, 0.001) << "the shortest tap ends the coasting";
}

TEST_F(HomeTest, ANewBeginningIsAskedForAndAnsweredOnce) {
    showHome();
    openSettings();
    heard();
    // Opens the question and returns its first node. If the tap on b_play got through, play! would
    // be heard as well.
    const auto ask = [&] {
        tap(*find("settings/b_clear"));
        tap(*find("b_play")); // which lies below the question
        EXPECT_EQ(heard(), "homeClear ");
        return layer()->children().front();
    };
    NodeRef question = ask();
    key(Key::Back);
    EXPECT_EQ(heard(), "homeClearCancel ");
    EXPECT_FALSE(question->stage());
    wait(0.3);

    question = ask();
    // The first answer settles it; the other taps and the Back key must add nothing, and the
    // question stays until quitClearAlert().
    tap(*question->child("b_accept"));
    tap(*question->child("b_accept"));
    tap(*question->child("b_cancel"));
    key(Key::Back);
    EXPECT_EQ(heard(), "clear! homeClearConfirm ");
    EXPECT_TRUE(question->stage()) << "until all is as in the beginning";
    home->quitClearAlert();
    wait(0.3);
    EXPECT_FALSE(question->stage() || shell.darkOverlay->stage());
    tap(*find("b_play"));
    EXPECT_EQ(heard(), "homePlay play! ");
}

TEST_F(HomeTest, TheQuestionIsAskedInThePlayersLanguage) {
    // These rules differ from those of Game::getLanguageLabel(): zh-tw in small letters finds zhtw
    // here, but with a script in between, as in zh-Hant-TW, the answer is plain zh.
    const std::pair<std::vector<std::string>, const char*> cases[] = {
        {{"zh-HK"}, "zhhk"},        {{"zh-tw"}, "zhtw"},     {{"zh-Hant-TW"}, "zh"}, {{"zh"}, "zh"},
        {{"ZH-TW", "de-AT"}, "de"}, {{"xx", "fr-FR"}, "fr"}, {{"xx"}, "en"},         {{}, "en"}};
    showHome();
    const auto ours = Game::languages;
    for (const auto& [languages, label] : cases) {
        Game::languages = [&languages = languages] { return languages; };
        const ClearAlert alert(shell, *home);
        EXPECT_EQ(labelOf(alert.children().front()->child("txt")), label);
    }
    // Other tests share Game::languages, and the function set last refers to cases, which ends
    // with this test.
    Game::languages = ours;
}

TEST_F(HomeTest, ATelevisionHasOnlyPlay) {
    shell.tvOS = true;
    showHome();
    heard();
    EXPECT_FALSE(find("settings") || find("social"));
    EXPECT_EQ(labelOf(find("b_play")), "tvOS");
    bool leftToSystem = false;
    // The flag starts as false, so true proves both that the event came this far and that the
    // screen had not handled it.
    const Listener system =
        stage.keyPressed.listen([&](const KeyEvent& event) { leftToSystem = !event.handled; });
    key(Key::Menu);
    EXPECT_TRUE(leftToSystem);
    key(Key::PlayPause);
    key(Key::Select);
    EXPECT_EQ(heard(), "homePlay play! ");
}
