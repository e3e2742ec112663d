// A ShownScreen test has the title screen, or the settings of a TV, as they are installed, and the
// player's hands: a finger, a back key and a remote control.
#pragma once

#include "audio/AudioController.h"
#include "home/Home.h"
#include "home/Settings.h"
#include "utils/EndingStateManager.h"

#include <cmath>
#include <gtest/gtest.h>

class ShownScreen : public testing::Test {
protected:
    ShownScreen();
    ~ShownScreen() override;

    void showHome();
    void showSettings();

    void frames(int count, double seconds); // each of that length
    void wait(double seconds) { frames(std::lround(seconds * stage.frameRate), 0); }

    void point(PointerAction action, Point at); // in the units of the content
    void tap(const Node& button);
    void key(Key key);

    // The sounds that were started and what the screen reported since the last call, in their
    // order.
    std::string heard() { return std::exchange(diary, {}); }

    NodeRef find(const std::string& path) const; // names of children below the screen, with slashes

    Stage stage{1136, 640};
    std::string diary;
    std::unique_ptr<Speaker> speaker;
    AudioController audio;
    EndingStateManager endings{2};
    ProgressRecord record;
    SiriController remote;
    GameShell shell{stage, audio, remote, endings, record};

    std::shared_ptr<Home> home;
    std::shared_ptr<Settings> settings;

private:
    std::shared_ptr<Clip> open(const std::string& package);
    std::vector<std::shared_ptr<Package>> packages;
};
