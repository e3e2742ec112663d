/*
 * Checks that a level can be interrupted in its intro, among the slides, in a clip or under a
 * tape, and then resumed, retried, left, unloaded or sent to the background. bring makes a new
 * player and drives it to one of the states; a test then opens the pause layer, lets time pass,
 * presses a button and compares clip, frame, sounds and diary with what they were. Whatever is
 * done, the level must be playable afterwards, so many tests end by starting a clip. Sound and
 * stage live on from one case to the next, while player and record do not.
 */
#include "PlayedLevel.h"
#include "Recording.h"

namespace {

// The order counts: bring lets plain frames run for the states before Tape and calls wind for Tape
// and those after it.
enum State { Intro, Arranging, Playing, Tape, Skip, SeveralTapes };
constexpr State everyState[] = {Intro, Arranging, Playing, Tape, Skip, SeveralTapes};

// The label lies far behind the frame at which wind presses the button, about 20, so the tape has
// some 180 frames to run forward.
Timeline longIntro() {
    Timeline intro = outcome(300);
    intro.labels = {{"rewind", 200}};
    return intro;
}

// Levels in which each attempt fails: at once, or in the second play.
const SmallLevel forest{"forest", {1}, {{"intro", outcome(60)}, {"11", outcome(90)}}};
const SmallLevel village{"village", {1}, {{"intro", longIntro()}, {"11", outcome(90)}}};
// "11" goes on to the second play, where "2_11" fails for want of a goOn, so the tape has two
// clips to wind back.
const SmallLevel bridge{
    "bridge",
    {1},
    {{"intro", outcome(60)}, {"11", outcome(90, {{"goOn", {2}}})}, {"2_11", outcome(90)}},
    2};

const SmallLevel& levelOf(State state) {
    return state == Skip ? village : state == SeveralTapes ? bridge : forest;
}

std::size_t nodesFrom(const Node& node) {
    std::size_t count = 1;
    for (const NodeRef& child : node.children()) count += nodesFrom(*child);
    return count;
}

std::size_t listenersFrom(const Node& node) {
    std::size_t count = node.shown.listeners() + node.hidden.listeners() +
                        node.frameEntered.listeners() + node.frameLeft.listeners();
    // The braces copy the signals, so it is the copies that are counted here.
    for (const auto& signal : {node.pressed, node.moved, node.released, node.left, node.clicked})
        count += signal.listeners();
    for (const NodeRef& child : node.children()) count += listenersFrom(*child);
    return count;
}

} // namespace

class PauseTest : public PlayedLevel {
protected:
    // On a new player, so that nothing of the last case is left.
    void bring(State state) {
        putNewPlayer();
        // For the intro the level is only started; for the other states it is first run on to the
        // slides, which also marks the intro as watched in the record.
        state == Intro ? start(forest) : startArranging(levelOf(state));
        if (state == Playing) tap("ButtonPlay");
        // Twenty frames lead well into a clip but not to its end, as the shortest here has 60.
        state < Tape ? frames(20) : wind(state);
        diary.clear();
    }

    void putNewPlayer() {
        // The container lets go of the player before the last reference is dropped. With no player
        // left, start shows a new one, and with an empty record the intro counts as unseen again.
        shell.container->removeAll();
        player = nullptr;
        record = {};
    }

    // From where the slides are arranged to where a tape has just begun to be wound.
    void wind(State state) {
        if (state == Skip) {
            // An intro can be skipped only once it has been watched. bring has already run it to
            // its end, so this second start shows the rewind button.
            start(village);
            frames(20);
            tap("ButtonRewind");
        } else {
            tap("ButtonPlay");
            if (state == SeveralTapes && untilArranging()) tap("ButtonPlay");
            // One frame more than the 90 of the clip, so its failure has been noticed; the two
            // frames below bring the tape on.
            frames(91);
        }
        frames(2);
        // A failure here returns from wind only, and the test that called it goes on.
        ASSERT_TRUE(find("tape"));
    }

    // All that something could leave behind.
    std::string traces() {
        const std::size_t listeners =
            listenersFrom(stage.root()) + stage.released.listeners() + stage.keyPressed.listeners();
        return std::to_string(nodesFrom(stage.root())) + " nodes, " + std::to_string(listeners) +
               " listeners, " + std::to_string(stage.tweens.count()) + " tweens";
    }

    void pauseFor(double time) {
        // The back key is used since it opens the layer over a tape as well, where the pause
        // button takes no presses.
        pressBack();
        seconds(time);
    }
};

TEST_F(PauseTest, ResumingGoesOnWhereTheLevelStood) {
    for (const State state : {Intro, Arranging, Playing}) {
        SCOPED_TRACE(state);
        bring(state);
        const auto clip = playingClip();
        // Without a clip the frame counts as 0, so the comparisons below also hold for the slides,
        // where nothing moves.
        const auto frameOfClip = [&] { return clip ? clip->currentFrame() : 0; };
        const int frame = frameOfClip();
        tap("ButtonPause");
        seconds(3);
        EXPECT_EQ(shell.darkOverlay->alpha, 1);
        EXPECT_TRUE(stage.registry.flag("pausedSoundInGame"));
        tap("ButtonPlay"); // lies under the dark
        tap("b_resume");
        EXPECT_FALSE(stage.registry.flag("pausedSoundInGame") || shows("b_resume"));
        // The picture takes between 0.2 and 0.3 seconds to grow bright, and the clip stands still
        // until then.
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
    for (const State state : everyState) {
        SCOPED_TRACE(state);
        bring(state);
        // Among the slides there is no clip, and the pointer counts as expired from the start.
        const std::weak_ptr<Node> clip = playingClip();
        pauseFor(1);
        tap("b_retry");
        EXPECT_TRUE(clip.expired());
        EXPECT_EQ(playingClip()->name, "intro");
        // At the 30 frames a second of an intro this is about nine frames, enough to be past frame
        // 5.
        seconds(0.3);
        EXPECT_FALSE(find("darkOverlay"));
        EXPECT_GT(playingClip()->currentFrame(), 5) << "it plays while the picture grows bright";
        EXPECT_TRUE(untilArranging());
        EXPECT_EQ(levelLayer().size(), 1u);
    }
}

TEST_F(PauseTest, LeavingTheLevelLetsGoOfAllOfIt) {
    for (const State state : everyState) {
        SCOPED_TRACE(state);
        bring(state);
        const std::weak_ptr<Node> clip = playingClip(), scene = levelLayer().front();
        pauseFor(1);
        tap("b_menu");
        EXPECT_EQ(diary, "left:3 ");
        tap("b_menu");
        EXPECT_EQ(diary, "left:3 ") << "once is enough";
        const int frame = playingClip() ? playingClip()->currentFrame() : 0;
        // Once the level is being left, the back key must not set the clip going again.
        pressBack();
        seconds(0.5);
        EXPECT_EQ(playingClip() ? playingClip()->currentFrame() : 0, frame);
        player->leave();
        player->unloadLevel();
        EXPECT_TRUE(levelLayer().empty() && clip.expired() && scene.expired());
        EXPECT_FALSE(stage.classes.has("Anm_" + levelOf(state).codename + "_intro"));
        EXPECT_EQ(shell.darkOverlay->alpha, 0);
        // Long enough for a tape or a fade that had survived the unloading to make itself heard.
        seconds(3);
        EXPECT_EQ(diary, "left:3 ");

        shell.container->add(player);
        startArranging(forest);
        tap("ButtonPlay");
        EXPECT_TRUE(playingClip());
    }
}

TEST_F(PauseTest, ALevelThatIsKeptBeginsAnewAtTheNextVisit) {
    bring(Playing);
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
    for (const State state : everyState) {
        SCOPED_TRACE(state);
        bring(state);
        const std::weak_ptr<Node> clip = playingClip();
        player->unloadLevel();
        EXPECT_TRUE(levelLayer().empty() && clip.expired());
        seconds(2);
        EXPECT_EQ(diary, "");
        startArranging(forest);
        tap("ButtonPlay");
        EXPECT_TRUE(playingClip());
    }
}

TEST_F(PauseTest, TheBackKeyOpensTheLayerAndClosesIt) {
    bring(Playing);
    const int frame = playingClip()->currentFrame();
    pressBack();
    pressBack();
    seconds(0.2);
    // The second press began a fade that would be over by the check below, 0.4 seconds later. The
    // clip still stands there because this press began the fade anew.
    pressBack(); // the picture grows bright once more, from where it is
    seconds(0.2);
    EXPECT_EQ(playingClip()->currentFrame(), frame);
    seconds(0.1);
    EXPECT_GT(playingClip()->currentFrame(), frame);

    player->leave();
    // A player that has been left must not hear the key, or the layer would be open when it is
    // shown again.
    pressBack();
    shell.container->add(player);
    EXPECT_FALSE(find("darkOverlay"));
    pressBack();
    EXPECT_TRUE(find("darkOverlay"));
}

// On a phone the back key opens the layer even over a tape, which runs on under it.
TEST_F(PauseTest, NothingIsLeftOfATapeHoweverItEnds) {
    for (const char* sound : {"SFX_birds", "SFX_rewindEffectLoop", "SFX_fastForwardEffectLoop",
                              "Mus_danger", "Mus_calm"})
        stage.classes.define(sound, minuteOfSilence());
    for (const State state : {Tape, Skip, SeveralTapes})
        for (const std::string button : {"", "b_resume", "b_retry", "b_menu"}) {
            SCOPED_TRACE(levelOf(state).codename + " " + button);
            putNewPlayer();
            startArranging(levelOf(state));
            // The nodes and listeners are counted a second after the slides appear, here and at
            // the end, so that both counts are taken at the same point.
            seconds(1);
            const std::string before = traces();
            // Two tracks and a looping effect are begun, yet only two sounds remain under the
            // tape: one of the tracks and the tape's own.
            for (const char* track : {"danger", "calm"}) audio.playMusicSound(track);
            audio.playSFXSound("birds", true);
            wind(state);
            EXPECT_EQ(speaker.sounding(), 2) << "one track is wound, and the tape is heard";

            if (!button.empty()) pressBack();
            seconds(3);
            EXPECT_EQ(player->playMode(), GameLevelPlayer::PLAY_MODE_SELECT);
            if (!button.empty()) tap(button);
            // Leaving takes a new visit to get back to the slides, where the traces can be
            // compared as in the other cases.
            if (button == "b_menu") {
                player->leave();
                shell.container->add(player);
                player->play();
            }
            const bool goesOn = button.empty() || button == "b_resume";
            EXPECT_EQ(speaker.sounding(), goesOn ? 2 : 0) << "the music, or nothing";
            ASSERT_TRUE(untilArranging());
            seconds(1);
            EXPECT_EQ(traces(), before);
            // The playFX of these tests stays silent while this is off, so a tape that left it off
            // would mute the clips after it.
            EXPECT_TRUE(audio.audioPlayCommandsEnabled);
            tap("ButtonPlay");
            EXPECT_TRUE(playingClip());
            // The sounds outlive the player and would be counted in the next case.
            audio.stopAllPlayingMusicSounds();
        }
}

TEST_F(PauseTest, GoingToTheBackgroundDarkensAtOnce) {
    for (const State state : everyState) {
        SCOPED_TRACE(state);
        bring(state);
        player->androidPause();
        EXPECT_EQ(shell.darkOverlay->alpha, 1);
        const auto clip = playingClip();
        const int frame = clip ? clip->currentFrame() : 0;
        player->androidPause();
        seconds(1);
        // A tape moves its clip on under the layer, so only the other states are held to their
        // frame.
        if (clip && state < Tape) {
            EXPECT_EQ(clip->currentFrame(), frame);
        }
        // One press is enough, although the app went to the background twice: there is a single
        // layer to close.
        pressBack();
        EXPECT_TRUE(untilArranging());
        seconds(1);
        EXPECT_FALSE(find("darkOverlay"));
    }
}

TEST_F(PauseTest, GoingToTheBackgroundBringsBackALayerThatFades) {
    for (const char* button : {"b_resume", "b_retry"}) {
        SCOPED_TRACE(button);
        bring(Playing);
        pauseFor(1);
        tap(button);
        seconds(0.1);
        player->androidPause();
        // The frame is taken after the call, since a retried intro has been running during the
        // fade.
        const int frame = playingClip()->currentFrame();
        seconds(1);
        EXPECT_EQ(playingClip()->currentFrame(), frame);
        ASSERT_TRUE(shows("b_resume"));
        tap("b_resume");
        EXPECT_TRUE(untilArranging());
    }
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
    // Opening and closing the layer is what lets a waiting level begin, as in the first half; here
    // nothing may be waiting any more.
    pressBack();
    pressBack();
    seconds(1);
    EXPECT_FALSE(playingClip()) << "a level that was on its way is forgotten";
}

TEST_F(PauseTest, AClipAtItsLastFrameIsJudgedAfterThePause) {
    startArranging({"won", {1}, {{"intro", outcome(9)}, {"11", outcome(30, {{"goOn", {}}})}}});
    tap("ButtonPlay");
    // Brings the clip to its last frame but not yet to the verdict, which has to wait until the
    // picture is bright.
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
        // A stopped sound is silent whether or not it is also marked as paused, so playing() is
        // asked first.
        return !sound->playing() ? "silent" : sound->paused() ? "paused" : "playing";
    };
    const auto states = [&] {
        return std::string("birds ") + state(audio.getSFXSound("birds")) + ", danger " +
               state(audio.getMusicSound("danger"));
    };
    bring(Playing);
    play();
    // No frame runs between the two presses, so the sounds stop and go on with the key itself and
    // do not wait for the fade.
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
    for (const bool music : {true, false}) {
        bring(Arranging);
        audio.setMusicOn(music);
        audio.setSfxOn(!music);
        pauseFor(1);
        EXPECT_EQ(frameOf("b_music"), music ? 1 : 2);
        EXPECT_EQ(frameOf("b_sfx"), music ? 2 : 1);
    }
    EXPECT_EQ(find("b_resume")->scaleX, 1) << "only a remote has a focus";
    // The last round left the music off and the effects on, so each tap turns its switch over.
    tap("b_music");
    tap("b_sfx");
    EXPECT_TRUE(audio.musicOn() && !audio.sfxOn());
    EXPECT_EQ(frameOf("b_music"), 1);
    EXPECT_EQ(frameOf("b_sfx"), 2);
}
