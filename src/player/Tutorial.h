// A Tutorial teaches the one move that a level was made for: a hint shows it over and over, until
// the player has made it and pressed play. On a touch screen, a touch on the slide takes the hint
// away. With a remote control there is a hint for each step: to take hold of the slide, to swipe,
// to play.
#pragma once

#include "player/LevelBoard.h"
#include "player/SlideFocus.h"
#include "screen/LoopedClip.h"

class Tutorial {
public:
    // What a level teaches; a null pointer for most of them. There is a focus only with a remote
    // control.
    static std::unique_ptr<Tutorial> of(const std::string& codename, const LevelScene& scene,
                                        SlideFocus* focus, LevelBoard& board,
                                        const GameShell& shell);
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

    Tutorial(const Lesson& lesson, const LevelScene& scene, SlideFocus* focus, LevelBoard& board,
             const GameShell& shell);

    void listenToSlides(const std::function<void()>& moved) const;
    bool taughtNow() const;
    bool learnt() const;
    std::string nextStep() const;
    void teach();
    void show(const std::string& step);
    void awaitTouch();
    void hideTutorialAnimationHandler();

    const Lesson& lesson;
    const LevelScene& scene;
    SlideFocus* const focus;
    LevelBoard& board;
    const GameShell& shell;

    std::uint32_t currentPlay = 0; // 0 while the player can't arrange the slides
    bool focusMoved = false;
    bool tutorialEnded = false;
    std::unique_ptr<LoopedClip> tutorialAnimation;
    std::string shownStep;
    std::vector<Listener> watched; // what the player does to the slides
};
