// Whatever a player does, some things are always so. TOVARIN_SEEDS=17 plays one seed again, and
// TOVARIN_SEEDS=1-500 many more than usual.

#include "audio/Audio.h"
#include "story/Attendant.h"
#include "story/RandomPlayer.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

namespace {

constexpr int moves = 300;
constexpr double switchFade = 0.6;   // in seconds, with a few frames to spare
constexpr double screenChange = 0.7; // for which a chosen level waits behind the map

const Attendant::Names pauseLayerSounds = {"SFX_gamePause", "SFX_gamePausedMenu",
                                           "SFX_gamePausedResume", "SFX_audioOn", "SFX_audioOff"};

// Tells for how many seconds something has been so, when it is asked in every frame.
class Stopwatch {
public:
    // Asked with false at 2.0 and with true at 2.1 and 2.7, it gives 0, 0.1 and 0.7. Something
    // that is so from the first call on counts from time 0.
    double lasted(bool so, double now) {
        if (!so) since = now;
        return now - since;
    }

private:
    double since = 0;
};

// A bit that was set must stay set: 101 before and 110 now loses the lowest. The ending holds two
// numbers, compared one by one: from 5 to 6 the quotient by 3 rises from 1 to 2, but the remainder
// falls from 2 to 0, so that is a loss.
bool keepsAllOf(const ProgressRecord& now, const ProgressRecord& before) {
    return now.level >= before.level && now.levelIntro >= before.levelIntro &&
           (now.end > 0 || before.end == 0) && (before.extra & ~now.extra) == 0 &&
           (before.extraViewed & ~now.extraViewed) == 0 && now.ending % 3 >= before.ending % 3 &&
           now.ending / 3 >= before.ending / 3;
}

// Makes random moves and checks the rules in the frames between, until the moves are used up or a
// first fault is noted. The story of all moves is told only when there is a fault.
class RandomPlayTest : public testing::TestWithParam<unsigned> {
protected:
    void play(const Platform& platform) {
        // Must come before the player is made, as its constructor begins a level, and naming a
        // sound needs the classes.
        attendant->classes = &rehearsal.stage.classes;
        RandomPlayer player(rehearsal, platform, GetParam());
        rehearsal.onFrame = [this] {
            checkSounds();
            checkLoadedLevels();
        };
        std::string story;
        for (int count = 0; count < moves && fault.empty(); ++count) {
            const ProgressRecord before = saved();
            // Asked before the move, which may tap this very button away. Only then may the record
            // be back at its initial state.
            const bool mayBeginAnew = rehearsal.seen("b_accept") != nullptr;
            story += std::to_string(rehearsal.stage.now()) + " ";
            story += player.move() + "\n";
            // Checked once more, as a move such as a key press ends without waiting for a frame.
            checkSounds();
            if (!keepsAllOf(saved(), before) && !(mayBeginAnew && saved() == ProgressRecord()))
                note("progress has gone back");
        }
        if (fault.empty() && !player.findsHome()) note("Home can't be reached");
        EXPECT_EQ(fault, "") << story << "Play it again with TOVARIN_SEEDS=" << GetParam();
    }

private:
    void checkSounds() {
        const bool paused = rehearsal.seen("b_resume") != nullptr;
        // Both stopwatches are asked before the loop, even when nothing sounds, or they would miss
        // the time at which a switch was turned.
        const bool noMusic = musicOff.lasted(!Audio::controller->musicOn(), now()) > switchFade;
        const bool noEffects = effectsOff.lasted(!Audio::controller->sfxOn(), now()) > switchFade;
        for (const std::string& sound : attendant->sounding()) {
            if (paused && !pauseLayerSounds.contains(sound))
                note(sound + " sounds under the pause layer");
            // Whatever isn't an effect counts as music, and so does "tape".
            if (sound.starts_with("SFX_") ? noEffects : noMusic)
                note(sound + " sounds with its switch off");
        }
    }

    void checkLoadedLevels() {
        const GameFlow& flow = rehearsal.game->gameFlow();
        const auto loaded = [&](const Level& level) {
            return level.index > 0 &&
                   rehearsal.stage.classes.has("Anm_" + level.codename + "_intro");
        };
        // Asks whether the map is on the stage while a level other than the first has its intro
        // class loaded. This may be so for a moment, while a chosen level waits.
        const bool so = flow.menuScreen->stage() && std::ranges::any_of(flow.levels, loaded);
        if (levelBehindMap.lasted(so, now()) > screenChange) note("a level is loaded on the map");
    }

    void note(const std::string& what) {
        if (fault.empty()) fault = what + " at " + std::to_string(now());
    }

    double now() const { return rehearsal.stage.now(); }
    ProgressRecord saved() const { return ProgressFile(rehearsal.storage).read().value(); }

    Attendant* const attendant = new Attendant;
    Rehearsal rehearsal{std::unique_ptr<Speaker>(attendant)};
    Stopwatch musicOff, effectsOff, levelBehindMap;
    std::string fault; // the first
};

// "17" fills one number, so the last seed becomes the first; "1-500" fills both. Without the
// variable, or with no number in it, seeds 1 to 8 are played. Range leaves out its end, hence the
// 1 added.
auto seeds() {
    unsigned first = 1, last = 8;
    const char* const chosen = std::getenv("TOVARIN_SEEDS");
    if (chosen && std::sscanf(chosen, "%u-%u", &first, &last) == 1) last = first;
    return testing::Range(first, last + 1);
}

} // namespace

TEST_P(RandomPlayTest, WithAFinger) {
    play({});
}

TEST_P(RandomPlayTest, WithARemoteControl) {
    play({"tvOS", false});
}

INSTANTIATE_TEST_SUITE_P(Seed, RandomPlayTest, seeds(), testing::PrintToStringParamName());
