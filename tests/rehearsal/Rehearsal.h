// A Rehearsal plays the real game without a player, a screen or a clock: a script presses, drags
// and waits, and time is counted frame by frame, so that it always goes the same way. Its lines are
//
//     wait 2.5                    # seconds
//     tap 640 360                 # in pixels of the picture, 1280 by 720
//     drag 300 400 900 400 0.5    # from, to, and the seconds that it takes
//     key back                    # or menu, select, play, left, right, up, down
//     picture village             # saves village.png
//     sheet intro 60              # waits 60 seconds and saves intro.png with a picture of each
//     sheet intro 60 0.5          # ... with one each half second
//
// The first line may say where the game begins, which otherwise is in the first level:
//
//     level forest                # in any other, for a player who has just got there
//     splash                      # at the very start, for a new player
//
// Both can be followed by `tv`, which has the game played with a remote control: its keys are menu,
// play and select, and the arrows are swipes.
//
// The progress is kept in a folder of its own and goes with the rehearsal.
#pragma once

#include "app/MainGameApp.h"
#include "data/DataNode.h"
#include "device/OffscreenCanvas.h"

class Rehearsal {
public:
    explicit Rehearsal(std::unique_ptr<Speaker> speaker = silentSpeaker(),
                       std::filesystem::path folder = ".");
    ~Rehearsal();

    void perform(const DataNode& script);

    // The game begins once, before anything else is done.
    void begin(const ProgressRecord& progress = {}, Platform platform = {});
    void beginInLevel(const std::string& codename, const Platform& platform = {},
                      std::uint32_t extras = 0);

    void wait(double seconds);

    // Waits until something is so, but no longer than the limit; whether it came to it.
    bool waitUntil(const std::function<bool()>& so, double limit = 120);

    void tap(double x, double y);
    void drag(Point from, Point to, double seconds);

    // What has that name and can be seen, anywhere on the stage; a null pointer when nothing has.
    NodeRef seen(std::string_view name);

    Bytes look(); // the pixels of the picture, four bytes each
    void savePicture(const std::filesystem::path& path);
    void saveSheet(const std::filesystem::path& path, double seconds, double every = 1);

    GameLevelPlayer& levelPlayer() const { return *game->gameFlow().levelPlayer; }

    const std::filesystem::path storage; // the game's own files
    std::unique_ptr<Speaker> speaker;
    Stage stage{1280, 720};
    std::unique_ptr<MainGameApp> game;
    std::function<void()> onFrame; // after each; may be absent

private:
    void perform(const std::string& word, const DataNode& line);
    void arriveAt(const std::shared_ptr<Node>& screen);
    void frame();

    const std::filesystem::path folder;
    OffscreenCanvas offscreen{1280, 720};
};
