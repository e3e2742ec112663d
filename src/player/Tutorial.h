// A Tutorial teaches the one move that a level was made for: a hint shows it over and over, until
// the player has made it and pressed play. A touch on the slide takes the hint away. Only touch
// screens have these lessons.
#pragma once

#include "player/LevelBoard.h"
#include "player/LoopedClip.h"

class Tutorial {
public:
    // What a level teaches; a null pointer for most of them.
    static std::unique_ptr<Tutorial> of(const std::string& codename, const LevelScene& scene,
                                        LevelBoard& board, const GameShell& shell);
    ~Tutorial();

    void begin(std::uint32_t play); // the slides are arranged for that play
    void leaveOff();                // a clip plays
    void playPressed();
    void rewound(); // the player takes the play back, and may want to see the lesson again

    void pause();
    void resume();

private:
    struct Lesson;
    static const Lesson lessons[];

    Tutorial(const Lesson& lesson, const LevelScene& scene, LevelBoard& board,
             const GameShell& shell);

    std::function<void()>& reportOfSlide1() const;
    bool taughtNow() const;
    bool learnt() const;
    void moved();
    void teach();
    void awaitTouch();
    void show(const std::string& step, Point at = {});

    const Lesson& lesson;
    const LevelScene& scene;
    LevelBoard& board;
    const GameShell& shell;

    std::uint32_t currentPlay = 0; // 0 while the player can't arrange the slides
    bool ended = false;
    std::unique_ptr<LoopedClip> hint;
    std::vector<Listener> touches;
};
