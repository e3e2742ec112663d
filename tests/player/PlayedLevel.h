// A PlayedLevel test has a level player on a stage, small levels made by hand, and one finger.
#pragma once

#include "TestSpeaker.h"
#include "audio/AudioController.h"
#include "player/GameLevelPlayer.h"
#include "utils/EndingStateManager.h"

#include <gtest/gtest.h>

// A clip that stops at its last frame and gives its last commands there.
Timeline outcome(int frames, std::vector<Command> atEnd = {}, std::vector<Cue> before = {});

// A level with slides side by side, 400 units wide.
struct SmallLevel {
    std::string codename;
    std::vector<int> options;              // how many each slide has
    std::map<std::string, Timeline> clips; // by what follows the codename in their names
    std::uint32_t numPlays = 1;
    std::uint32_t extra = 0;
    bool fixed = true;
    std::int32_t index = 3;

    Level level() const { return {codename, codename, numPlays, extra, index}; }
    PackageContent content() const;
};

class PlayedLevel : public testing::Test {
protected:
    PlayedLevel();
    ~PlayedLevel() override;

    // Shows a player for the flavour that the shell names.
    void showPlayer();

    void deliver(const SmallLevel& level); // to where the player looks for it

    void start(const SmallLevel& level);          // with its intro
    void startArranging(const SmallLevel& level); // and goes on to where the slides can be moved

    void frames(int count);
    void seconds(double time);
    bool frameUntil(const std::function<bool()>& reached);
    bool untilArranging();

    void tap(Point at); // in the units of the content
    void tap(const std::string& node) { tap(centreOf(node)); }
    void drag(Point from, Point by); // slowly
    void pressBack() { stage.key(Key::Back, true); }

    NodeRef find(const std::string& name) const; // anywhere on the stage
    bool shows(const std::string& name) const;   // it is there and nothing hides it
    int frameOf(const std::string& clip) const;
    int faceOf(const std::string& button) const;
    Point centreOf(const std::string& name) const;

    // What stands on the level's own layer: the scene, and above it the clip that plays.
    const std::vector<NodeRef>& levelLayer() const;
    std::shared_ptr<Clip> playingClip() const;

    Stage stage{1136, 640};
    TestSpeaker speaker;
    AudioController audio{stage.classes, speaker, stage.tweens};
    EndingStateManager endings{2};
    ProgressRecord record;
    SiriController remote;
    GameShell shell{stage, audio, remote, endings, record};
    std::map<std::string, Bytes> assetPack;
    std::shared_ptr<GameLevelPlayer> player;

    std::string diary; // what was heard from the clips and what the player reported, word by word
};
