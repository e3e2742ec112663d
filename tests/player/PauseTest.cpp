#include "PlayedLevel.h"
#include "Recording.h"

namespace {

// Its only arrangement fails.
const SmallLevel level{"forest", {1}, {{"intro", outcome(60)}, {"11", outcome(90)}}};

} // namespace

class PauseTest : public PlayedLevel {
protected:
    enum State { Intro, Arranging, Clip, Tape };

    // On a new player, so that nothing of the last case is left.
    void bring(State state) {
        shell.container->removeAll();
        player = nullptr;
        record = {};
        state == Intro ? start(level) : startArranging(level);
        if (state == Clip || state == Tape) tap("ButtonPlay");
        frames(state == Tape ? 93 : 20);
        diary.clear();
    }

    void pauseFor(double time) {
        pressBack();
        seconds(time);
    }
};

TEST_F(PauseTest, ResumingGoesOnWhereTheLevelStood) {
    for (const State state : {Intro, Arranging, Clip}) {
        SCOPED_TRACE(state);
        bring(state);
        const auto clip = playingClip();
        const auto frameOfClip = [&] { return clip ? clip->currentFrame() : 0; };
        const int frame = frameOfClip();
        tap("ButtonPause");
        seconds(3);
        EXPECT_EQ(shell.darkOverlay->alpha, 1);
        EXPECT_TRUE(stage.registry.flag("pausedSoundInGame"));
        tap("ButtonPlay"); // lies under the dark
        tap("b_resume");
        EXPECT_FALSE(stage.registry.flag("pausedSoundInGame") || shows("b_resume"));
        seconds(0.2);
        EXPECT_EQ(playingClip(), clip);
        EXPECT_EQ(frameOfClip(), frame) << "the picture is still growing bright";
        seconds(0.1);
        EXPECT_FALSE(find("darkOverlay"));
        EXPECT_EQ(frameOfClip() > frame, state != Arranging);
        EXPECT_TRUE(untilArranging());
        tap("ButtonPlay");
        EXPECT_TRUE(playingClip());
    }
}

TEST_F(PauseTest, RetryingBeginsWithTheIntroAndLeavesNothingBehind) {
    for (const State state : {Intro, Arranging, Clip, Tape}) {
        SCOPED_TRACE(state);
        bring(state);
        const std::weak_ptr<Node> clip = playingClip();
        pauseFor(1);
        tap("b_retry");
        EXPECT_TRUE(clip.expired());
        EXPECT_EQ(playingClip()->name, "intro");
        seconds(0.3);
        EXPECT_FALSE(find("darkOverlay"));
        EXPECT_GT(playingClip()->currentFrame(), 5) << "it plays while the picture grows bright";
        EXPECT_TRUE(untilArranging());
        EXPECT_EQ(levelLayer().size(), 1u);
    }
}

TEST_F(PauseTest, LeavingTheLevelLetsGoOfAllOfIt) {
    for (const State state : {Intro, Arranging, Clip, Tape}) {
        SCOPED_TRACE(state);
        bring(state);
        const std::weak_ptr<Node> clip = playingClip(), scene = levelLayer().front();
        pauseFor(1);
        tap("b_menu");
        EXPECT_EQ(diary, "left:3 ");
        tap("b_menu");
        EXPECT_EQ(diary, "left:3 ") << "once is enough";
        const int frame = playingClip() ? playingClip()->currentFrame() : 0;
        pressBack();
        seconds(0.5);
        EXPECT_EQ(playingClip() ? playingClip()->currentFrame() : 0, frame);
        player->leave();
        player->unloadLevel();
        EXPECT_TRUE(levelLayer().empty() && clip.expired() && scene.expired());
        EXPECT_FALSE(stage.classes.has("Anm_forest_intro"));
        EXPECT_EQ(shell.darkOverlay->alpha, 0);
        seconds(3);
        EXPECT_EQ(diary, "left:3 ");

        shell.container->add(player);
        startArranging(level);
        tap("ButtonPlay");
        EXPECT_TRUE(playingClip());
    }
}

TEST_F(PauseTest, ALevelThatIsKeptBeginsAnewAtTheNextVisit) {
    bring(Clip);
    pauseFor(1);
    tap("b_menu");
    player->leave();
    player->initializeLevel();
    EXPECT_EQ(levelLayer().size(), 1u);
    shell.container->add(player);
    player->play();
    EXPECT_EQ(playingClip()->name, "intro");
    EXPECT_TRUE(untilArranging());
}

TEST_F(PauseTest, ALevelCanGoAtAnyMoment) {
    for (const State state : {Intro, Arranging, Clip, Tape}) {
        SCOPED_TRACE(state);
        bring(state);
        const std::weak_ptr<Node> clip = playingClip();
        player->unloadLevel();
        EXPECT_TRUE(levelLayer().empty() && clip.expired());
        seconds(2);
        EXPECT_EQ(diary, "");
        startArranging(level);
        tap("ButtonPlay");
        EXPECT_TRUE(playingClip());
    }
}

TEST_F(PauseTest, TheBackKeyOpensTheLayerAndClosesIt) {
    bring(Clip);
    const int frame = playingClip()->currentFrame();
    pressBack();
    pressBack();
    seconds(0.2);
    pressBack(); // the picture grows bright once more, from where it is
    seconds(0.2);
    EXPECT_EQ(playingClip()->currentFrame(), frame);
    seconds(0.1);
    EXPECT_GT(playingClip()->currentFrame(), frame);

    player->leave();
    pressBack();
    shell.container->add(player);
    EXPECT_FALSE(find("darkOverlay"));
    pressBack();
    EXPECT_TRUE(find("darkOverlay"));
}

TEST_F(PauseTest, ATapeRunsOnUnderTheLayer) {
    bring(Tape);
    pauseFor(2);
    EXPECT_EQ(player->playMode(), LevelRun::PLAY_MODE_SELECT);
    tap("b_resume");
    seconds(0.3);
    tap("ButtonPlay");
    EXPECT_TRUE(playingClip());
}

TEST_F(PauseTest, GoingToTheBackgroundDarkensAtOnce) {
    bring(Clip);
    player->androidPause();
    EXPECT_EQ(shell.darkOverlay->alpha, 1);
    const int frame = playingClip()->currentFrame();
    player->androidPause();
    seconds(1);
    EXPECT_EQ(playingClip()->currentFrame(), frame);
    tap("b_resume");
    EXPECT_TRUE(untilArranging());
}

TEST_F(PauseTest, ALevelThatComesInDuringAPauseWaitsForItsEnd) {
    bring(Arranging);
    deliver({"next", {1}, {{"intro", outcome(60)}}});
    player->play(Level{.codename = "next"});
    pauseFor(1);
    EXPECT_FALSE(playingClip());
    tap("b_resume");
    seconds(0.5);
    EXPECT_EQ(playingClip()->name, "intro");

    ASSERT_TRUE(untilArranging());
    player->play(Level{.codename = "next"});
    pressBack();
    tap("b_menu");
    seconds(1);
    player->leave();
    shell.container->add(player);
    pressBack();
    pressBack();
    seconds(1);
    EXPECT_FALSE(playingClip()) << "a level that was on its way is forgotten";
}

TEST_F(PauseTest, AClipAtItsLastFrameIsJudgedAfterThePause) {
    startArranging({"won", {1}, {{"intro", outcome(9)}, {"11", outcome(30, {{"goOn", {}}})}}});
    tap("ButtonPlay");
    frames(30);
    pauseFor(1);
    EXPECT_EQ(diary, "");
    EXPECT_EQ(playingClip()->currentFrame(), 30);
    tap("b_resume");
    seconds(0.5);
    EXPECT_EQ(diary, "won:0,0 ");
    EXPECT_EQ(playingClip()->currentFrame(), 30);
}

TEST_F(PauseTest, SoundsFollowTheGame) {
    stage.classes.define("SFX_birds", minuteOfSilence());
    stage.classes.define("Mus_danger", minuteOfSilence());
    const auto play = [&] {
        audio.playSFXSound("birds");
        audio.playMusicSound("danger");
    };
    const auto state = [](const SoundElement* sound) {
        return !sound->playing() ? "silent" : sound->paused() ? "paused" : "playing";
    };
    const auto states = [&] {
        return std::string("birds ") + state(audio.getSFXSound("birds")) + ", danger " +
               state(audio.getMusicSound("danger"));
    };
    bring(Clip);
    play();
    pressBack();
    EXPECT_EQ(states(), "birds paused, danger paused");
    pressBack();
    EXPECT_EQ(states(), "birds playing, danger playing");
    ASSERT_TRUE(untilArranging());
    EXPECT_EQ(states(), "birds silent, danger playing") << "no effect outlasts its clip";

    for (const char* button : {"b_retry", "b_menu"}) {
        play();
        pauseFor(1);
        tap(button);
        EXPECT_EQ(states(), "birds silent, danger silent");
        seconds(1);
    }
}

TEST_F(PauseTest, TheSwitchesShowAndTurnTheSound) {
    bring(Arranging);
    audio.setMusicOn(false);
    pauseFor(1);
    EXPECT_EQ(frameOf("b_music"), 2);
    EXPECT_EQ(frameOf("b_sfx"), 1);
    tap("b_music");
    tap("b_sfx");
    EXPECT_TRUE(audio.musicOn() && !audio.sfxOn());
    EXPECT_EQ(frameOf("b_music"), 1);
    EXPECT_EQ(frameOf("b_sfx"), 2);
}
