// A Rehearsal plays the real game without a player, a screen or a clock: a script presses, drags
// and waits, and time is counted frame by frame, so that it always goes the same way. Its lines are
//
//     wait 2.5                    # seconds
//     tap 640 360                 # in pixels of the picture, 1280 by 720
//     drag 300 400 900 400 0.5    # from, to, and the seconds that it takes
//     key back
//     picture village             # saves village.png
//     sheet intro 60              # waits 60 seconds and saves intro.png with a picture of each
//     sheet intro 60 0.5          # ... with one each half second
#pragma once

#include "app/FirstLevels.h"
#include "data/DataNode.h"
#include "device/Paper.h"
#include "device/Speaker.h"
#include "stage/Stage.h"

#include <filesystem>
#include <functional>

class Rehearsal {
public:
    explicit Rehearsal(std::unique_ptr<Speaker> speaker = silentSpeaker(),
                       std::filesystem::path folder = ".");

    void perform(const DataNode& script);

    void wait(double seconds);

    // Waits until something is so, but no longer than the limit; whether it came to it.
    bool waitUntil(const std::function<bool()>& so, double limit = 120);

    void tap(double x, double y);
    void drag(Point from, Point to, double seconds);
    void savePicture(const std::string& name);
    void saveSheet(const std::string& name, double seconds, double every = 1);

    std::unique_ptr<Speaker> speaker;
    Stage stage{1280, 720};
    FirstLevels game;

private:
    void frame();
    Bytes look();

    std::filesystem::path folder;
    Paper paper{1280, 720};
};
